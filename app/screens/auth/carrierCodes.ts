/**
 * Names the result codes that callers tell apart, and turns a code into text for the user. A code
 * without an entry is shown by its number: 1234 gives "code=1234".
 */
export const READY = 8000;
export const NUMBER_FETCHED = 7000;
export const TOKEN = 6000;
export const DECLINED = 6002;
export const ALREADY_RUNNING = 6004;

/**
 * The codes named above have entries here too, so none of them falls back to its number.
 */
const TEXTS: Record<number, string> = {
  1007: 'appKey自然日认证消耗超过限制',
  1010: '同一号码连续两次提交认证间隔过短',
  2003: '网络连接不通',
  2005: '请求超时',
  2009: '正在认证中，稍后再试',
  2010: '未开启读取手机状态权限',
  2013: '网络发生异常',
  2016: '当前网络环境不支持认证,请打开4G或5G数据网络',
  2017: '运营商配置错误',
  2018: '本地不支持的运营商',
  3003: '前后两次请求少于设定时间',
  4018: '没有足够的余额',
  4032: '获取不到用户配置',
  5000: '服务器未知错误',
  6000: '获取loginToken成功',
  6001: '获取loginToken失败',
  6002: '用户取消获取loginToken',
  6004: '正在登录中，稍后再试',
  6006: '预取号结果超时，需要重新预取号',
  7000: 'sdk 预取号成功',
  7001: 'sdk 预取号失败',
  7002: '正在预取号中，稍后再试',
  8000: '初始化成功',
  8004: '初始化失败',
  8005: '初始化超时，稍后再试',
};

/** What a result code of the carrier's service means to the user. */
export const getErrCode = (code: number) => TEXTS[code] ?? `code=${code}`;

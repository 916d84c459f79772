/*
 * Holds the demo company's rooms and direct conversations as plain data, with most of the talk
 * written as script text beside the plan of its room. Loading it changes no workspace: a plan
 * takes effect once plantTalkingRoom gets it together with the entries read from its talk. That
 * function makes the room, posts the entries in their order and then settles who has read what.
 * People, parents and teams are referred to by name alone, so a name has to be spelt the same
 * wherever it appears.
 */
import { DESK_USERNAME } from '../../apps/sample-desk';
import type { RoomPlan } from '../planting';
import { launch } from './launch';
import { people } from './people';

/**
 * A room plan together with what is said in it. The first member becomes the creator, and an empty
 * member list makes plantRoom throw, as does a username that the workspace doesn't know; so people
 * have to be added before rooms. A favourite counts only for somebody who is also a member, since
 * the flag is set on existing subscriptions. The room's id is made from its name unless the plan
 * gives one, and the ids of its messages and subscriptions are made from the room's id, so
 * renaming a room changes those as well.
 */
export interface TalkingRoom extends RoomPlan {
  /**
   * Order matters here: a reaction, pin or edit applies to the message posted just before it, and
   * a thread reply belongs to the latest message outside a thread. A repeated emoji on one message
   * replaces the earlier list of names. A message's id comes from its position among the entries,
   * with reactions and marks counted too, so a line inserted early on changes the ids of the
   * messages after it. Line breaks inside a message are written with a doubled backslash, which
   * leaves a backslash and an n in the string and keeps the message on one script line.
   */
  talk?: string;
}

/** Its conversations are put together from the warehouse's and the customer service's daily work. */
export const LONG_ROOM = 'aftersales';

/**
 * Taken from the list of people, so somebody added there also joins the rooms that use the whole
 * staff, with no change here.
 */
const colleagues = people.map(({ username }) => username);
/**
 * Five accounts followed by the 20 colleagues, 25 members in all. Because the first member creates
 * the room, admin is the creator of both rooms that use this list. They share the one array, so
 * changing it for one room would change the other. The service desk's account is not added here;
 * it is named separately in the one room where it speaks.
 */
const everyone = ['admin', 'demo', 'second', 'agent', 'secure', ...colleagues];

/** Opens the test lab, which demo has not joined. */
const JOIN_CODE = 'lamp2026';

/**
 * LONG_ROOM and the newcomers' room carry no talk, and the launch room takes its talk from a
 * module of its own; the others have theirs inline. An unread mark splits a talk: all members are
 * marked as read up to the message before it, and at the end only those outside accountNames are
 * marked up to the last one. Without the mark, everybody has read everything. Team ids such as
 * mist-team and care-team are also used by the quieter rooms in projects.ts, so a change has to be
 * made in both. The discussion at the end finds its parent through an id computed from the
 * parent's name.
 */
export const rooms: TalkingRoom[] = [
  {
    name: 'general',
    fname: '栖木大家庭',
    t: 'c',
    members: everyone,
    details: { topic: '闲聊、通知、失物招领', description: '所有人都在这里' },
    talk: `
== 6d 09:05
* uj yezi
jiangnan: 欢迎叶子加入客服组实习 👏 工位在魏晨旁边
+ clap demo second admin agent hejing
yezi: 大家好！我是叶子，周三周五在公司，请多关照～
agent: 欢迎欢迎，中午一起吃饭
bailu: 来得正好，帮我试镜两张产品图
== 4d 16:20
admin: 周六上午十点到十二点换路由器，公司网络会断两次，每次十分钟左右。要加班的同学提前存好文件
gaoyuan: 代码服务器也会断吗？
> admin: 会，断之前我再喊一声
> gaoyuan: 收到
== 2d 12:48
hejing: 谁的蓝色雨伞落在会议室了？伞柄上贴着小熊
caoxin: 我的我的！谢谢静姐
== 1d 15:30
jiangnan: 体检名额开放了，周五下班前在表格里选时间，**记得空腹**
demo: 请问可以带家属吗？
jiangnan: 可以，家属自费，有七折
-- unread
== 3h
bailu: {cat} 豆包又霸占了摄影棚的毯子，今天产品图大概要带猫出镜了
+ heart_eyes second yezi caoxin tangwei
second: 它才是这里的老板
fanghai: 我没有意见
== 34m
admin: @all 楼下电梯检修到下午四点，取外卖请走西侧楼梯`,
  },
  {
    name: 'notice',
    fname: '公司公告',
    t: 'c',
    members: everyone,
    details: { ro: true, topic: '只发通知，讨论请去「栖木大家庭」' },
    talk: `
== 21d 10:00
fanghai: **关于弹性上班**\\n\\n从下月起，到岗时间改为 8:30–10:30，每天满八小时即可。早会统一放在 10:45。请各组自己约定好交接时间。
== 12d 17:00
jiangnan: **中秋放假安排**\\n\\n放假三天，客服与仓库轮值表见附表。轮值同学可在两周内调休。
== 5d 09:30
admin: **账号安全提醒**\\n\\n近期有人冒充快递公司发短信。请不要点开陌生链接，也不要把验证码告诉任何人，包括自称同事的人。`,
  },
  {
    name: 'lunch',
    fname: '今天吃什么',
    t: 'c',
    members: ['second', 'demo', 'agent', 'weichen', 'yezi', 'xumeng', 'caoxin', 'tangwei', 'gaoyuan'],
    details: { topic: '十一点半之前定下来，不然就是沙县' },
    talk: `
== 2d 11:10
second: 今天吃什么？
xumeng: 这个问题每天都在问，每天都没有答案
gaoyuan: 楼下新开的江西小炒，微辣已经是我的极限
caoxin: 那我要不辣的
second: 江西小炒没有不辣的选项 😂
caoxin: 那我看着你们吃
== 1d 11:22
weichen: 拼单奶茶，差两杯起送
tangwei: 加一杯少糖去冰的茉莉
yezi: 我也要，一样的
+ thumbsup weichen
== 2h
tangwei: {lunch} 自己带的饭，番茄年糕，明天可以多带一份
-- unread
second: 我预订！
gaoyuan: 我排第二
xumeng: 要不你别做市场了`,
  },
  {
    name: 'app-dev',
    fname: 'App 开发',
    t: 'c',
    members: ['xumeng', 'gaoyuan', 'demo', 'second', 'muhan', 'luoyi'],
    details: { topic: '版本 2.4 · 周四提测', description: '灯具 App 的开发与测试' },
    favouriteOf: ['demo'],
    talk: `
== 4d 10:30
xumeng: 2.4 的范围定了：\\n- 日出曲线\\n- 多盏灯分组\\n- 修掉蓝牙断开后不重连的问题
muhan: 蓝牙那个我有三台手机能稳定复现，型号发你
gaoyuan: 接口文档更新了，分组最多 12 盏灯
== 3d 14:12
muhan: 提一个问题：锁屏十分钟再打开，灯的状态显示是旧的
> xumeng: 看到了，回到前台时没有重新读状态
> xumeng: 加一行就好：\`refreshLamps({ force: true })\`
> muhan: 装了新包，好了 ✅
> gaoyuan: 注意别每次都强制刷新，灯多的时候会慢
> xumeng: 对，改成超过一分钟才刷新
luoyi: 固件 1.8 放到测试环境了，升级大约要 40 秒，期间别断电
== 1d 16:45
gaoyuan: 日志里发现这个，大概每千次出现一次：\\n\`\`\`\\nTimeoutError: lamp 7F-22 did not answer within 3000 ms\\n  at readState (lamps.ts:88)\\n\`\`\`
xumeng: 这盏灯是不是离得太远？
luoyi: 7F-22 在三楼仓库，隔了两堵墙，正常
second: 这种情况界面上显示 "灯好像不在附近"，别显示错误码
+ 100 demo xumeng
-- unread
== 55m
xumeng: @demo 2.4 提测包好了，有空先过一遍分组的流程
muhan: 我今天把蓝牙和分组测完，明天出报告`,
  },
  {
    name: 'design',
    fname: '设计小组',
    t: 'p',
    members: ['second', 'demo', 'alex.chen', 'bailu', 'caoxin'],
    details: { topic: '每周三下午看稿' },
    talk: `
== 3d 15:00
second: 新版图标我重新画了线条，统一成 2 像素，圆角端点
alex.chen: 看起来轻了很多 👌 不过 "定时" 和 "日出" 缩小以后有点像
second: 确实，我把日出的地平线加长一点
alex.chen: The new icons look great on my phone. Can we ship them this Thursday?
second: 可以，周四一起发
alex.chen: Perfect. I will send the final files tonight.
== 2d 10:26
bailu: 场景图的色温我统一到 3000K 左右了，和灯本身一致
caoxin: 难怪今天看着舒服
demo: 详情页第一屏就用没有人的那张吧，留给大家想象
second: 同意
== 5h
alex.chen: 旋钮的刻度要不要做成盲文点？关灯以后摸得到
-- unread
second: 这个想法太好了，我下午试着画一版
demo: 支持，成本应该只是改一下模具，我问问段磊`,
  },
  {
    name: LONG_ROOM,
    fname: '售后与发货',
    t: 'c',
    members: [
      'agent', 'demo', 'second', 'admin', 'weichen', 'yezi', 'pengfei', 'dingkai', 'muhan', 'duanlei', 'hejing',
      'qiuyue', 'songyu',
    ], // prettier-ignore
    details: { topic: '先写订单号，再说事情', description: '客服、仓库和质检在这里对接' },
  },
  {
    name: 'hangzhou',
    fname: '杭州店',
    t: 'p',
    members: ['songyu', 'demo', 'hejing', 'bailu', 'tangwei'],
    talk: `
== 3d 21:40
songyu: 今日小结：进店 142 人，成交 19 单，落地灯缺货，有 4 位留了电话
hejing: 落地灯周四补到，先给那四位预留
songyu: 好，明早我打电话
== 1d 21:35
songyu: 今日小结：进店 118 人，成交 23 单。有位老先生坐在阅读灯下看了一个小时书，临走买了两盏
tangwei: 这个可以写成故事吗？
songyu: 我问过他了，他说可以，别拍脸
== 7h
hejing: 橱窗要换晨雾灯的主题，周五前能布置好吗？
songyu: 可以，缺一块浅灰的背景布，白鹭那里有吗？
bailu: 有，我寄过去`,
  },
  {
    name: 'expenses',
    fname: '报销与采购',
    t: 'p',
    members: ['qiuyue', 'demo', 'admin', 'second', 'duanlei', 'jiangnan'],
    details: { announcement: '本月报销截止到 25 日，过期的算下个月。' },
    talk: `
== 8d 10:00
qiuyue: 提醒大家，电子发票抬头写全称，少一个字都要退回重开
duanlei: 出差的高铁票电子版可以吗？
qiuyue: 可以，行程单一起传
== 2d 14:33
second: 申请买一块校色仪，1,860 元，旧的那块偏绿了
qiuyue: 走采购单，方总批了就可以下单
admin: 正好有一家在做活动，链接我发你
second: 谢谢群哥`,
  },
  {
    name: 'hiking',
    fname: '周末去爬山',
    t: 'c',
    members: ['gaoyuan', 'demo', 'bailu', 'pengfei', 'jiangnan', 'luoyi', 'second'],
    talk: `
== 9d 20:11
gaoyuan: 周六有人去爬山吗？难度适合坐办公室的人
jiangnan: 几点集合？太早我起不来
gaoyuan: 五点，看日出
jiangnan: 打扰了
== 6d 06:12
bailu: {hills} 值得，真的值得
+ star2 demo gaoyuan pengfei
pengfei: 腿已经不是我的了
demo: 下山那碗面才是重点
== 1d 19:50
gaoyuan: 这周六换一条平路，七点半集合，全程有树荫
-- unread
jiangnan: 这个时间我可以！
luoyi: 加我一个，我带热水和姜茶`,
  },
  {
    name: 'newcomers',
    fname: '新人入职',
    t: 'p',
    members: ['jiangnan', 'demo', 'yezi'],
  },
  {
    name: 'reading',
    fname: '读书会',
    t: 'c',
    members: ['caoxin', 'jiangnan', 'muhan', 'ouyang.mingyue'],
    details: { topic: '本月：一本关于光的书' },
    talk: `
== 5d 20:00
caoxin: 第三章大家读完了吗？写油灯的那一段我读了两遍
muhan: 读完了，原来以前点一晚上灯那么贵
jiangnan: 我还在第二章，周末补上`,
  },
  {
    name: 'handbook',
    fname: '写作小抄',
    t: 'c',
    members: ['caoxin', 'demo', 'second', 'tangwei', 'xumeng', 'agent', 'bailu'],
    details: { topic: '消息怎么写更好读', announcement: '写之前先想一想：**对方要做什么？**' },
    talk: `
== 5d 13:30
caoxin: # 消息也可以排版\\n把常用的写法放在这里，照着抄就行：**重点加粗**，_语气轻一点_，~~说错的划掉~~，命令和型号用 \`等宽字\`。
+ pin
caoxin: 列表最好用，层级也能写：\\n- 发货前\\n  - 核对地址\\n  - 放手写卡片\\n    - 字写整齐\\n- 发货后\\n  - 把运单号发给客户
tangwei: 有先后的就编号：\\n1. 接通电源\\n2. 转动旋钮\\n3. 等天亮
xumeng: 代码请整段放，别截图：\\n\`\`\`js\\nconst lamp = await findLamp('7F-22');\\nawait lamp.fadeIn({ minutes: 30 });\\n\`\`\`
+ thumbsup caoxin demo
agent: 对比用表格，一眼就清楚：\\n\\n| 型号 | 亮度 | 续航 | 颜色 | 价格 |\\n|:--|--:|--:|:-:|--:|\\n| 晨雾灯 | 300 lm | 12 小时 | 米白 | 329 |\\n| 云朵夜灯 | 40 lm | 60 小时 | 浅灰 | 129 |\\n| 阅读夹灯 | 180 lm | 8 小时 | 墨绿 | 99 |
+ edited
second: 表格手机上也能看清吗？
> agent: 点开是全屏的，能左右滑
>> second: 试了，很清楚 👍
== 3d 16:05
caoxin: 引用别人的话：\\n> 天亮之前，先有一点光。\\n\\n后面空一行，再写自己的
^ bailu: 这句我想印在相册封面上
+ heart caoxin second demo
+ star2 tangwei
caoxin: 找人就 @demo，找所有人用 @all，提到别的群写 #general；写错名字像 @nobody.here 是没人收到的
tangwei: 链接直接贴，会带出介绍：https://qimu.example/journal/doubao
bailu: 😻😻😻
second: 🌅 ☕ 📖 💡
demo: 收藏了，新人第一天就发给他们 :tada:`,
  },
  {
    name: 'sample-room',
    fname: '样品间',
    t: 'c',
    members: ['luoyi', 'demo', 'second', 'agent', 'tangwei', DESK_USERNAME],
    details: { topic: '借样机、约参观、报修' },
    talk: `
== 7d 10:10
luoyi: 样品间以后不用找我登记了，点下面的按钮，或者在任何群里输入 /form
${DESK_USERNAME}: 样机服务台：借样机、约参观、报修，点一下就好。
luoyi: 以后借了什么、还了什么，也都记在这里`,
  },
  {
    name: 'store-news',
    fname: '门店快讯',
    t: 'c',
    members: ['hejing', 'songyu', 'demo', 'second', 'tangwei', 'agent', 'pengfei'],
    details: { ro: true, broadcast: true, topic: '由运营发布，有问题直接回复给发布人' },
    talk: `
== 4d 17:00
hejing: 本周末杭州店有「关灯一小时」活动，周六晚七点半开始，欢迎带家人来
== 2d 11:00
hejing: 晨雾灯样机下周配到每家店两台，请提前留好靠窗的位置`,
  },
  {
    name: 'test-lab',
    fname: '新品内测',
    t: 'c',
    members: ['luoyi', 'muhan', 'second', 'admin', 'alex.chen'],
    details: { topic: '进群需要口令，问罗毅要' },
    joinCode: JOIN_CODE,
    talk: `
== 6d 15:20
luoyi: 第三批样机编号从 031 开始，领走的人在这里登记
alex.chen: 032 is with me，先测旋钮手感
== 2d 10:40
muhan: 033 连续亮了 72 小时，外壳温度 38 度，正常`,
  },
  {
    name: 'management',
    fname: '管理例会',
    t: 'p',
    members: ['fanghai', 'hejing', 'qiuyue', 'duanlei', 'admin'],
    talk: `
== 4d 18:00
fanghai: 下季度预算初稿周三前给我，先不用太细
qiuyue: 好，各组的数已经收齐了`,
  },
  {
    name: 'mist-team',
    fname: '晨雾项目组',
    t: 'p',
    members: ['demo', 'hejing', 'second', 'luoyi', 'xumeng', 'muhan', 'duanlei', 'tangwei', 'alex.chen'],
    details: { teamId: 'mist-team', teamMain: true, topic: '一盏叫醒你的灯' },
    talk: `
== 20d 10:00
demo: 项目组建好了，硬件和上市推广各有一个频道，跨组的事在这里说
hejing: 周会定在每周一 11:00，半小时，站着开
luoyi: 站着开我支持，短
== 4h
alex.chen: 工厂发来了第二版灯罩，透光更均匀，边缘没有暗圈了`,
  },
  {
    name: 'mist-launch',
    fname: '晨雾灯上市',
    t: 'p',
    members: [
      'hejing', 'demo', 'second', 'admin', 'agent', 'tangwei', 'luoyi', 'duanlei', 'pengfei', 'caoxin', 'xumeng',
      'gaoyuan', 'muhan', 'bailu', 'fanghai', 'qiuyue', 'weichen', 'songyu', 'yezi', 'alex.chen',
    ], // prettier-ignore
    details: { teamId: 'mist-team', announcement: '首批发货：下周一 9:00，仓库 B 区集合。' },
    favouriteOf: ['demo'],
    talk: launch,
  },
  {
    name: 'mist-hardware',
    fname: '晨雾灯硬件',
    t: 'p',
    members: ['luoyi', 'demo', 'muhan', 'duanlei', 'alex.chen'],
    details: { teamId: 'mist-team' },
    talk: `
== 7d 13:10
luoyi: 频闪测试的原始数据放到共享盘了，文件夹 "晨雾/测试/第二轮"
muhan: 收到，我归档
== 2d 16:18
duanlei: 灯座的硅胶垫换了供应商，样品到了，比原来软一点
muhan: 软多少？
duanlei: 邵氏硬度 45，原来 50
muhan: 可以接受，我做一次跌落测试再定
== 1d 10:20
luoyi: 日出曲线调好了，拍了一小段
luoyi: {sunrise} 一天压缩成四秒
muhan: {voice7} 7
luoyi: {voice4} 4
* jitsi_call_started muhan
== 9h
muhan: 跌落测试通过，一米二，六个面`,
  },
  {
    name: 'care-team',
    fname: '客户体验组',
    t: 'c',
    members: ['agent', 'demo', 'weichen', 'yezi', 'hejing', 'songyu'],
    details: { teamId: 'care-team', teamMain: true },
    talk: `
== 3d 10:05
agent: 上周满意度 96.4%，扣分主要在等待时间，中午那一小时没人接
weichen: 我可以把午饭挪到一点半
yezi: 周三周五中午我来值班
agent: 那就试两周，看看数字
+ muscle demo hejing
== 6h
agent: 今天有位客人说灯把她从失眠里救出来了，写了好长一封信。打印出来贴墙上了`,
  },
  {
    name: 'sunrise-curve',
    fname: '日出曲线要不要让用户自己调',
    t: 'p',
    members: ['demo', 'luoyi', 'xumeng', 'second'],
    parent: 'mist-launch',
    talk: `
== 6d 16:05
demo: 想听听大家的意见：日出的快慢，给不给用户自己调？
xumeng: 技术上不难，一个滑块就行
second: 我担心又多一个看不懂的设置
luoyi: 折中一下，三档：慢、适中、快
demo: 三档好，默认适中，80% 的人不用动它
second: 同意，我来画
== 4d 11:30
second: 画好了，放在定时页最下面，不抢眼`,
  },
];

/**
 * Builds a conversation between demo and one other person, with demo first and therefore passed
 * first to createDirect. For two people plantRoom hands over no id of its own, so the name made
 * here does not decide the room's id; that is left to createDirect. The favourite flag concerns
 * demo's side alone: left out, it gives an empty list, and both subscriptions end up with a false
 * flag. The conversation with second is the only one here that sets it.
 */
const direct = (other: string, talk: string, favourite = false): TalkingRoom => ({
  name: `with-${other}`,
  t: 'd',
  members: ['demo', other],
  favouriteOf: favourite ? ['demo'] : [],
  talk,
});

/**
 * The last two are written out because the helper always pairs demo with exactly one person. The
 * trio has three members, so plantRoom gives it an id made from its name; renaming it would change
 * that id, unlike with the conversations between two. The other one leaves demo out, which makes
 * it a conversation that demo has no subscription to. In the one with second, the unread mark
 * stands before the last time heading, so the two messages after it are the ones that demo has not
 * been marked as having read.
 */
export const conversations: TalkingRoom[] = [
  direct(
    'second',
    `
== 2d 17:12
second: 明天的稿子我可能要晚半小时，在等打样
demo: 不急，下午给我就行
second: {lamp} 先看一眼颜色？
demo: 好看！阴影再轻一点点会更像早晨
second: 懂你的意思
== 1d 18:40
demo: 下班走吗？地铁站见
second: 五分钟
-- unread
== 12m
second: 感谢信的字数大概多少？我好留位置
second: 还有，你昨天说的那家面馆叫什么来着`,
    true,
  ),
  direct(
    'fanghai',
    `
== 6d 21:05
fanghai: 晓舟，晨雾灯做得不错，节奏也稳
demo: 谢谢方总，大家都很拼
== 3h
fanghai: 下周一去仓库之前，我们先碰十分钟，说说下一款的方向
demo: 好的，八点四十可以吗？
fanghai: 可以`,
  ),
  direct(
    'agent',
    `
== 1d 14:20
agent: 有客户问晨雾灯能不能接智能家居，怎么回比较好？
demo: 目前还不支持，年底前的版本会加。可以留下邮箱，上线了通知他
agent: 好，我建一个登记表
-- unread
== 1h
agent: 登记表已经有 37 个人了，需求比想象的多`,
  ),
  direct(
    'admin',
    `
== 9d 10:44
demo: 群哥，会议室的投影连不上了
admin: 换一根线试试，抽屉第二格
demo: 好了，谢谢！
== 4d 09:15
admin: 你的新显示器到了，有空来拿`,
  ),
  direct(
    'luoyi',
    `
== 2d 19:31
luoyi: 样机放你桌上了，今晚带回去试试日出
demo: 太好了
== 1d 08:02
demo: 六点半自然醒，感觉像在山里
luoyi: 这就是我想要的反馈 😄
+ blush demo`,
  ),
  direct(
    'xumeng',
    `
== 5d 16:50
xumeng: 分组那一页，长按拖动还是点按选择？
demo: 点按选择吧，拖动老人不好操作
xumeng: 好`,
  ),
  direct(
    'ouyang.mingyue',
    `
== 3d 23:18
ouyang.mingyue: 这边展会反响很好，有两家经销商想要样机，能寄四台过来吗？
== 2d 09:02
demo: 可以，地址发我，我让彭飞今天就寄
ouyang.mingyue: 给你比个心 ❤️ 地址在邮件里`,
  ),
  direct(
    'yezi',
    `
== 6d 11:36
yezi: 晓舟姐，产品培训的资料在哪里可以看？
demo: 在「晨雾项目组」的置顶里，看完有问题随时问我
yezi: 好的谢谢！`,
  ),
  {
    name: 'design-trio',
    t: 'd',
    members: ['demo', 'second', 'tangwei'],
    talk: `
== 3d 17:40
tangwei: 我们三个拉个小群，快速对预约页的图
second: 首图我晚上给
-- unread
== 5h
tangwei: 首图点击率比上一张高了四成，周可厉害`,
  },
  {
    name: 'second-and-agent',
    t: 'd',
    members: ['second', 'agent'],
    talk: `
== 1d 13:05
agent: 售后卡片上的二维码能放大一点吗？有客人说扫不出来
second: 没问题，改好发你`,
  },
];

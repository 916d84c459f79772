import { pictureAddress } from './pictures';

/** Pages that can be linked to, and what they say about themselves. */
export const webPages = (): Record<string, Record<string, string>> => ({
  'https://qimu.example/mist': {
    pageTitle: '晨雾灯 - 栖木家居',
    ogTitle: '晨雾灯：天亮之前，先有一点光',
    ogDescription: '比闹钟早 30 分钟慢慢亮起来，像窗帘被轻轻拉开。',
    ogSiteName: '栖木家居',
  },
  'https://qimu.example/journal/doubao': {
    pageTitle: '豆包的一天 - 栖木日志',
    ogTitle: '豆包的一天',
    ogDescription: '摄影棚里最早上班的那位：早上占毯子，中午占键盘，下午验收每一盏灯。',
    ogSiteName: '栖木日志',
    ogImage: pictureAddress('cat'),
  },
});

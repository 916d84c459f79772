import { partnerNames } from './partners';
import type { TalkingRoom } from './rooms';

/** Quieter rooms, older than all others: a crowd, and teams whose members have very different rights. */
export const projects: TalkingRoom[] = [
  {
    name: 'fujian-shops',
    fname: '福建门店联络群',
    t: 'c',
    members: [
      'demo', 'second', ...partnerNames, 'admin', 'agent', 'fanghai', 'hejing', 'luoyi', 'xumeng', 'gaoyuan', 'tangwei',
      'pengfei', 'dingkai', 'songyu', 'duanlei', 'qiuyue', 'jiangnan', 'weichen', 'yezi', 'caoxin', 'muhan', 'alex.chen',
    ], // prettier-ignore
    details: { topic: '补货、陈列和活动，有事先在这里说' },
    talk: `
== 34d 10:00
demo: 福建的各位店长都在这里了，补货和活动以后统一在群里通知
linwei: 收到，福州店已就位
linxiuying: 厦门店也到了`,
  },
  {
    name: 'lamp-names',
    fname: '给新灯起名字',
    t: 'p',
    members: ['demo', 'second', 'caoxin'],
    talk: `
== 33d 15:20
demo: 下一款灯叫什么？先随便写，不评判
caoxin: 「归鸟」，傍晚自动亮的意思`,
  },
  {
    name: 'drill',
    fname: '安全演练',
    t: 'p',
    members: ['secure', 'second', 'agent', 'yezi'],
    talk: `
== 33d 09:30
secure: 这里的改动都要验证码，大家可以放心试`,
  },
  {
    name: 'popup-team',
    fname: '城市快闪店',
    t: 'p',
    members: ['hejing', 'demo', 'songyu', 'tangwei', 'bailu'],
    details: { teamId: 'popup-team', teamMain: true, topic: '一座城市，一个周末，一百盏灯' },
    talk: `
== 32d 11:00
hejing: 每座城市一个频道，物料清单放在各自的频道里`,
  },
  {
    name: 'popup-hangzhou',
    fname: '杭州快闪',
    t: 'p',
    members: ['demo', 'songyu', 'bailu'],
    details: { teamId: 'popup-team' },
    talk: `
== 31d 14:00
demo: 场地定在湖边的老茶馆，周五晚上进场`,
  },
  {
    name: 'popup-chengdu',
    fname: '成都快闪 Chengdu Pop-up Store & Weekend Workshop 场地、物料与志愿者统筹',
    t: 'p',
    members: ['tangwei', 'demo', 'hejing'],
    details: { teamId: 'popup-team' },
    talk: `
== 31d 16:30
tangwei: 场地方要求自带灭火器，记在清单里了`,
  },
  {
    name: 'mist-sketches',
    fname: '晨雾灯草图',
    t: 'p',
    members: ['demo', 'second', 'alex.chen'],
    details: { teamId: 'mist-team' },
    talk: `
== 30d 10:10
demo: 早期的草图都放在这里，定稿以后可以删掉整个频道`,
  },
  {
    name: 'care-phrases',
    fname: '客服常用语',
    t: 'c',
    members: ['agent', 'weichen', 'yezi'],
    details: { teamId: 'care-team', teamDefault: true, topic: '新说法先在这里讨论，再放进快捷回复' },
    talk: `
== 30d 13:40
agent: 「马上」改成具体的时间，客户心里更踏实`,
  },
  {
    name: 'care-night',
    fname: '晚班交接',
    t: 'p',
    members: ['weichen', 'demo', 'agent'],
    details: { teamId: 'care-team' },
    talk: `
== 30d 21:05
weichen: 今晚三单等仓库回复，明早我跟`,
  },
];

/*
 * Builds one long public room by pairing each lamp with each question and writing the result as
 * script text. Asker and expert come from short lists that wrap round, so the same threads appear
 * on each run.
 */
import type { TalkingRoom } from './rooms';

const LAMPS = [
  '晨曦台灯',
  '松木落地灯',
  '云朵夜灯',
  '阅读夹灯',
  '月影壁灯',
  '小满床头灯',
  '竹编吊灯',
  '晨雾灯 Mist Lamp (2026 edition)',
  '露营提灯',
  '长夜灯带',
];

/** Question and answer. */
const TALKS = [
  ['客户问灯罩能不能单独买', '可以，客服后台搜「配件」，一般三天内发出'],
  ['开灯后有轻微的嗡嗡声，正常吗？', '不正常，请客户录一段声音，先换适配器试试'],
  ['最低亮度还是太亮，孩子睡不着，有没有更暗的一档？', '长按两秒进入夜间模式，亮度会再降一半'],
  ['蓝牙连不上，手机换过两台了', '断电十秒再开，指示灯闪蓝光时重新配对'],
  ['保修期是从下单那天算，还是从签收那天算？', '从签收那天算，两年'],
  ['出口版的插头和电压一样吗？', '插头不同，电压 100–240V 通用'],
] as const;

const ASKERS = ['yezi', 'weichen', 'songyu', 'demo', 'tangwei'];
const EXPERTS = ['luoyi', 'muhan', 'agent', 'demo'];

const pick = (people: string[], index: number) => people[index % people.length] ?? '';

const threads = LAMPS.flatMap((lamp, row) =>
  TALKS.flatMap(([question, answer], column) => {
    // Numbers the pairs row by row, 0 to 59. Row 2, column 1 gives 13: asker 13 % 5 = 3, demo;
    // expert 13 % 4 = 1, muhan.
    const index = row * TALKS.length + column;
    const asker = pick(ASKERS, index);
    const expert = pick(EXPERTS, index);
    const lines = [`${asker}: ${lamp}：${question}`, `> ${expert}: ${answer}`];
    // Every fourth thread, 15 in all, ends with the asker's thanks.
    return index % 4 === 0 ? [...lines, `> ${asker}: 明白了，这就回复客户`] : lines;
  }),
);

/** Each question has a thread of its own: 60 in all. */
export const questions: TalkingRoom = {
  name: 'lamp-questions',
  fname: '产品答疑',
  t: 'c',
  members: ['agent', 'demo', 'second', 'weichen', 'yezi', 'songyu', 'tangwei', 'luoyi', 'muhan'],
  details: { topic: '一个问题开一个讨论串，答案写在里面' },
  talk: `== 36d 09:30\n${threads.join('\n')}`,
};

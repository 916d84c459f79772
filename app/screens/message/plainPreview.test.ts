/*
 * Checks how a message's markup is reduced to one line of plain text, each row giving the written
 * text and its preview.
 */
import { plainPreview } from './plainPreview';

// Line breaks become spaces before the mark at the beginning is cut, so '# ' goes while the later
// '- ' stays.
it.each([
  ['  第一行\n\n第二行  ', '第一行 第二行'],
  ['**明天** _上午_ ~~九点~~ ***开会***', '明天 上午 九点 开会'],
  ['*重点*：看这里', '重点：看这里'],
  ['# 周报\n- 完成\n- 计划', '周报 - 完成 - 计划'],
  ['1. 一\n2. 二', '1. 一 2. 二'],
  ['用 `npm test` 跑', '用 npm test 跑'],
  ['看 <https://a.example/x?y=1|公告>', '看 公告'],
  ['看[公告](https://a.example) ![图](https://a.example/b.png)', '看公告 图'],
  ['看 ![](https://a.example/b.png)', '看'],
  ['![ ](https://a.example/b.png)', 'https://a.example/b.png'],
  ['[![](https://a.example/b.png)](https://a.example)', 'https://a.example/b.png'],
  ['[ ](https://a.example/group/x?msg=1) 同意', '同意'],
  ['my_file_name.txt 和 __init__', 'my_file_name.txt 和 init'],
  [':thumbsup: @bob :roger: <b>好</b>', '👍 @bob :roger: 好'],
  ['3 * 4 * 5 < 100', '3 * 4 * 5 < 100'],
])('%j reads %j', (text, plain) => {
  expect(plainPreview(text)).toBe(plain);
});

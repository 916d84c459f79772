/*
 * Checks the text functions on strings in which a bar marks the cursor, so that one string gives
 * both text and position, for input and expected output alike.
 */
import { complete, findParameters, findTrigger } from './trigger';

/** The bar stands for the cursor. */
const read = (marked: string) => ({ text: marked.replace('|', ''), cursor: marked.indexOf('|') });

test.each([
  ['@|', '@', ''],
  ['@张|', '@', '张'],
  ['请 @张伟| 看一下', '@', '张伟'],
  ['@张|伟', '@', '张'],
  ['see #dev-|', '#', 'dev-'],
  ['好的 :+1|', ':', '+1'],
  ['@张，|', '@', '张，'],
  ['/|', '/', ''],
  ['/to|pic', '/', 'topic'],
  ['/topic @张|', '/', 'topic @张'],
])('%s asks for a %s with “%s”', (marked, type, keyword) => {
  expect(findTrigger(read(marked))).toMatchObject({ type, keyword });
});

// Among the reasons: the cursor is before the sign, the word begins with another character, or a
// slash is not the text's first character.
test.each(['|', '|@张', '@张 |', 'a@b.cn|', '12:30|', 'C#|', ' /topic|', '@张 你好|'])(
  '%s asks for nothing',
  (marked) => expect(findTrigger(read(marked))).toBeUndefined(),
);

test.each([
  ['@张|', 'zhangwei', '@zhangwei |'],
  ['@zh.a-|', '张伟', '@张伟 |'],
  ['请 @张|看一下 @李', 'zhangwei', '请 @zhangwei |看一下 @李'],
  ['@李 和 @张，|', 'zhangwei', '@李 和 @zhangwei |'],
  ['😀 :+|', '+1:', '😀 :+1: |'],
  ['/to|pi', 'topic', '/topic |'],
])('%s with %s chosen is %s', (marked, chosen, expected) => {
  const written = read(marked);
  expect(complete(written, findTrigger(written)!, chosen)).toEqual(read(expected));
});

// The dot stops at a line break and ^ matches only the start of the text, so a second line neither
// adds parameters nor holds a command.
test.each([
  ['/gif 猫 狗\n第二行', { command: 'gif', params: '猫 狗' }],
  ['/gif ', undefined],
  ['/gif', undefined],
  ['看 /gif 猫', undefined],
  ['好\n/gif 猫', undefined],
])('%j has the parameters %j', (text, expected) => expect(findParameters(text)).toEqual(expected));

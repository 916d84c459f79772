/*
 * Tests what parseMarkdown makes of a message and which messages isFewEmojis lets show large. The
 * first group turns the blocks into short strings and plain objects with outline and write, which
 * call themselves for what is nested, and compares these with the expected ones. The last group
 * feeds long, repeated signs and sets bounds to the time and to the size of the result.
 */
import { isFewEmojis } from './fewEmojis';
import { type Block, type Inline, parseMarkdown } from './parse';

/** Short, so that a whole document reads in a line: "strong:a" is bold text, "[a](b)" a link. */
function write(content: Inline[]): string {
  // The bar shows where one run ends and the next begins, so text that should have been joined
  // into one run fails the comparison.
  return content
    .map((run) => {
      if (run.type === 'link') return `[${write(run.runs)}](${run.href})`;
      if (run.type === 'edited') return '';
      if (run.type === 'image') return `image:${run.src}`;
      // Code, for one, carries no marks, so the field has to be looked for first.
      const marks = 'marks' in run ? run.marks : [];
      // Marks come from the outermost inwards, then the type unless it is text: "***a** b*" reads
      // "emph:strong:a|emph: b", and a mention of bob "mention:bob".
      return [...marks, ...(run.type === 'text' ? [] : [run.type]), run.text].join(':');
    })
    .join('|');
}

function outline(block: Block): unknown {
  switch (block.type) {
    case 'paragraph':
      return write(block.content);
    case 'heading':
      return `h${block.level} ${write(block.content)}`;
    case 'list':
      // An ordered list is keyed by its first number, so "9. a" gives the key 9. Each item is an
      // array, as it can hold several blocks, such as a nested list after its text.
      return { [block.start ?? 'bullets']: block.items.map((item) => item.map(outline)) };
    case 'quote':
      return { quote: block.blocks.map(outline) };
    case 'table':
      // The alignment is written straight before the words: "b" in a column aligned right reads
      // "rightb", and one without alignment just "b".
      return {
        table: block.rows.map((cells) => cells.map((cell) => (cell.align ?? '') + write(cell.content))),
      };
    default:
      return block;
  }
}

// Each row is a message followed by one outline for each of its blocks, so "> a\n\nb" is followed
// by two.
it.each<[string, ...unknown[]]>([
  ['**重点：**看这里，~~不~~ *是*', 'strong:重点：|看这里，|del:不| |emph:是'],
  ['***a** b*', 'emph:strong:a|emph: b'],
  ['一\n二', '一\n二'],
  ['- a\n  - b\n- c', { bullets: [['a', { bullets: [['b']] }], ['c']] }],
  ['9. a\n10. b', { 9: [['a'], ['b']] }],
  ['> a\n\nb', { quote: ['a'] }, 'b'],
  ['```\n**a**\n```', { type: 'code', text: '**a**' }],
  [
    '|a|b|\n|-|-:|\n|1|`2`|',
    {
      table: [
        ['a', 'rightb'],
        ['1', 'rightcode:2'],
      ],
    },
  ],
  // Names, in a language that writes without blanks.
  ['请@bob看#general，a@b.cn', '请|mention:bob看|hashtag:general|，a@b.cn'],
  ['C# 和 12:30:45 :+1: :roger:', 'C# 和 12:30:45 |emoji:+1| |emoji:roger'],
  // Addresses.
  ['见https://a.cn/_x_?q=1。好', '见|[https://a.cn/_x_?q=1](https://a.cn/_x_?q=1)|。好'],
  [
    'https://münchen.de/a，https://пример.рф/путь. https://a.cn中文',
    '[https://münchen.de/a](https://xn--mnchen-3ya.de/a)|，|' +
      '[https://пример.рф/путь](https://xn--e1afmkfd.xn--p1ai/%D0%BF%D1%83%D1%82%D1%8C)|. |' +
      '[https://a.cn](https://a.cn)|中文',
  ],
  ['https://a.pk/مثال۔', '[https://a.pk/مثال](https://a.pk/%D9%85%D8%AB%D8%A7%D9%84)|۔'],
  ['(https://a.cn/b_(c)).', '(|[https://a.cn/b_(c)](https://a.cn/b_(c))|).'],
  ['**https://a.cn**', '[strong:https://a.cn](https://a.cn)'],
  ['[https://a.cn](https://a.cn/b)', '[https://a.cn](https://a.cn/b)'],
  ['[https://a.cn/?b[]=1]', '[|[https://a.cn/?b[]=1](https://a.cn/?b%5B%5D=1)|]'],
  ['前 <https://a.cn/x y|两个 词> 后', '前 |[两个 词](https://a.cn/x%20y)| 后'],
  ['[a](https://a.cn/%E4%B8%AD/中)', '[a](https://a.cn/%E4%B8%AD/%E4%B8%AD)'],
  ['[ ](https://a.cn/x?msg=1) 好', '好'],
  ['好 [](https://a.cn/x)', '好 |[](https://a.cn/x)'],
  ['[紧急]: 明天\n好', '[紧急]: 明天\n好'],
  // What looks like marks and is none.
  ...[
    '---',
    '****',
    '#',
    '>',
    '-',
    '```',
    '![]()',
    '&nbsp;',
    '>_<',
    '30*20*10cm',
    '^_^ 好 ^__^',
    '-_- 又改 -_-',
  ].map((text): [string, string] => [text, text]),
  // Markup of the web is text.
  ['<script>alert(1)</script>', '<script>alert(1)</script>'],
  ['<img src=x onerror=alert(1)>\n\n&lt;b&gt;', '<img src=x onerror=alert(1)>', '<b>'],
  ['[a](javascript:alert(1))', '[a](javascript:alert(1))'],
  ['[a](JaVaScRiPt&#58;alert(1)) <javascript:x>', '[a](JaVaScRiPt:alert(1)) <javascript:x>'],
  ['![a](data:text/html,x)', '![a](data:text/html,x)'],
])('reads %j', (msg, ...expected) => {
  expect(parseMarkdown(msg).map(outline)).toEqual(expected);
});

// The limit is the default of three. A family joined from several signs counts as one emoji, and
// so does a flag made of two, so three flags still pass.
it.each([
  ['😀', true],
  ['👍🏻 ❤️\n👨‍👩‍👧', true],
  ['🇨🇳🇨🇳🇨🇳', true],
  [':smile: :+1: :roger:', true],
  ['😀😀😀😀', false],
  [':smile: :smile: :smile: :smile:', false],
  ['😀a', false],
  ['……', false],
  ['123', false],
  ['- 😀', false],
])('shows %s large: %s', (msg, isLarge) => {
  expect(isFewEmojis(parseMarkdown(msg))).toBe(isLarge);
});

const times = (text: string, count: number) => text.repeat(count);

// Some of these exceed the parser's limit of 20,000 characters and come back as plain text
// unparsed, such as the 100,000 brackets. Others stay just within it so that the rules do run: the
// addresses have 14 * 1,400 = 19,600, the names 2 * 10,000 = 20,000. Changing a count can move a
// case to the other side.
it.each([
  ['brackets', times('[', 100_000)],
  ['links', times('[a](', 25_000)],
  ['quotes', `${times('> ', 50_000)}a`],
  ['nested lists', Array.from({ length: 300 }, (_, level) => `${times('  ', level)}- a`).join('\n')],
  ['marks', times('*a **b ', 2_800)],
  ['labelled addresses', times('<http://a|', 2_000)],
  ['addresses', times('https://a.cn/(', 1_400)],
  ['names', times('@a', 10_000)],
  ['emojis', times(':a', 10_000)],
  ['a table', `${times('|a', 100)}\n${times('|-', 100)}\n${times('|b\n', 5_000)}`],
  ['long text', times('好', 100_000)],
])('reads hostile %s in bounded time, and draws few pieces of it', (_, msg) => {
  const start = performance.now();
  const blocks = parseMarkdown(msg);
  expect(performance.now() - start).toBeLessThan(5000);
  // Splitting gives one part more than there are types. A text that is given up as too much has
  // one paragraph with one run, hence 3.
  expect(JSON.stringify(blocks).split('"type"').length).toBeLessThan(4000);
});

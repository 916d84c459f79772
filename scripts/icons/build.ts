/** Builds the icon font, the table of its glyphs and the type of their names. */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { SVGPathData } from 'svg-pathdata';
import svg2ttf from 'svg2ttf';
import { SVGIcons2SVGFontStream } from 'svgicons2svgfont';
import { type Glyph, glyphs } from './glyphs';

const FAMILY = 'custom';
const EM = 1024;
// How far the em box reaches below the baseline. Ascent and descent add up to the em, so a line as high as
// the font size holds the glyph exactly.
const DESCENT = 64;

const root = join(__dirname, '../..');
const entries: [string, Glyph][] = Object.entries(glyphs);

function outlineFile(source: string): string {
  const [set = '', name = ''] = source.split('/');
  if (set === 'own') return join(root, 'app/static/icons', `${name}.svg`);
  const file = set === 'regular' ? `${name}.svg` : `${name}-${set}.svg`;
  return join(root, 'node_modules/@phosphor-icons/core/assets', set, file);
}

/** The outline on the em grid, its ink in the middle of the glyph's box. */
function placeOutline({ source, width = EM, shift = 0 }: Glyph): string {
  const svg = readFileSync(outlineFile(source), 'utf8');
  const viewHeight = Number(/viewBox="\S+ \S+ \S+ (\S+)"/.exec(svg)?.[1]);
  const paths = [...svg.matchAll(/ d="([^"]+)"/g)].map((match) => match[1]).join('');
  if (!viewHeight || !paths) throw new Error(`${source} has no viewBox or no path`);

  const outline = new SVGPathData(paths).toAbs().scale(EM / viewHeight);
  const { minX, maxX, minY, maxY } = outline.getBounds();
  const dx = (width - minX - maxX) / 2 + shift;
  const dy = (EM - minY - maxY) / 2;
  if (minX + dx < 0 || maxX + dx > width || minY + dy < 0 || maxY + dy > EM) {
    throw new Error(`${source} reaches out of its box`);
  }
  const d = outline.translate(dx, dy).encode();
  return `<svg viewBox="0 0 ${width} ${EM}"><path d="${d}"/></svg>`;
}

async function buildFont(): Promise<Uint8Array> {
  const stream = new SVGIcons2SVGFontStream({
    fontName: FAMILY,
    fontHeight: EM,
    descent: DESCENT,
    round: 100,
  });
  for (const [name, glyph] of entries) {
    const metadata = { name, unicode: [String.fromCodePoint(glyph.code)] };
    stream.write(Object.assign(Readable.from([placeOutline(glyph)]), { metadata }));
  }
  stream.end();
  const svgFont = (await stream.toArray()).join('');
  // A fixed date keeps the file the same until a glyph changes.
  return svg2ttf(svgFont, {
    ts: 0,
    copyright: 'Most outlines (c) Phosphor Icons, MIT License',
    description: 'Icons of Halvora',
    url: 'https://phosphoricons.com',
  }).buffer;
}

function buildTable() {
  return {
    IcoMoonType: 'selection',
    icons: entries.map(([name, { code, width }]) => ({
      ...(width && { icon: { width } }),
      properties: { name, code },
    })),
    height: EM,
    metadata: { name: FAMILY },
    preferences: {
      fontPref: {
        prefix: 'icon-',
        metadata: { fontFamily: FAMILY, majorVersion: 1, minorVersion: 0 },
        metrics: { emSize: EM, baseline: (100 * DESCENT) / EM, whitespace: 50 },
      },
    },
  };
}

function buildNameType(): string {
  const names = entries.map(([name]) => `  | '${name}'`).sort();
  return `// Written by scripts/icons/build.ts.\nexport type GlyphName =\n${names.join('\n')};\n`;
}

async function build() {
  if (new Set(entries.map(([, { code }]) => code)).size < entries.length) {
    throw new Error('Two glyphs share a code point');
  }
  const fonts = join(root, 'app/static/fonts');
  const font = await buildFont();
  mkdirSync(fonts, { recursive: true });
  writeFileSync(join(fonts, 'custom.ttf'), font);
  writeFileSync(join(fonts, 'custom.json'), `${JSON.stringify(buildTable(), null, 2)}\n`);
  writeFileSync(join(root, 'app/ui/CustomIcon/GlyphName.ts'), buildNameType());
}

build().catch((error) => {
  console.error(error);
  process.exitCode = 1;
});

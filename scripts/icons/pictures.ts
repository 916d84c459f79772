/**
 * Renders the app's pictures from their SVG sources.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from '@playwright/test';

import { findChromium } from '../chromium';

const images = join(__dirname, '../../app/static/images');

interface Picture {
  name: string;
  /** Side in points. */
  size: number;
  /** Pixel densities to render, "@2x" and "@3x" beside the plain file. */
  densities?: number[];
  /** Source where it isn't named like the picture. */
  source?: string;
  /** Side of the drawing as a part of the picture's. */
  fill?: number;
  /** Colour of the logo where it isn't its own. */
  color?: string;
  background?: string;
  /** Where it isn't among the app's images. */
  folder?: string;
}

const GREEN = '#08c15c';
const SCREEN = [1, 2, 3];

const pictures: Picture[] = [
  { name: 'logo', size: 120, densities: SCREEN },
  { name: 'checkbox_seleted', size: 17, densities: SCREEN },
  { name: 'checkbox_unseleted', size: 17, densities: SCREEN },
  { name: 'icon', source: 'logo', size: 1024, fill: 0.62, color: '#fff', background: GREEN },
  // Of the app that a browser installs.
  {
    name: 'app-icon',
    source: 'logo',
    size: 512,
    fill: 0.62,
    color: '#fff',
    background: GREEN,
    folder: join(__dirname, '../../public'),
  },
  // Android shows only the middle two thirds of it for sure, in a shape of the launcher's choice.
  { name: 'adaptive-icon', source: 'logo', size: 1024, fill: 0.42, color: '#fff' },
  { name: 'splash', source: 'logo', size: 600 },
  { name: 'favicon', source: 'logo', size: 192 },
];

async function render() {
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    for (const {
      name,
      source = name,
      size,
      densities = [1],
      fill = 1,
      color,
      background,
      folder = images,
    } of pictures) {
      const svg = readFileSync(join(images, 'src', `${source}.svg`), 'utf8');
      for (const density of densities) {
        const page = await browser.newPage({
          viewport: { width: size, height: size },
          deviceScaleFactor: density,
        });
        await page.setContent(`<style>
          body { margin: 0; height: 100vh; display: grid; place-items: center; ${background ? `background: ${background};` : ''} }
          svg { width: ${fill * size}px; height: ${fill * size}px; ${color ? `color: ${color};` : ''} }
        </style>${svg}`);
        const suffix = density === 1 ? '' : `@${density}x`;
        await page.screenshot({ path: join(folder, `${name}${suffix}.png`), omitBackground: !background });
        await page.close();
      }
    }
  } finally {
    await browser.close();
  }
}

render().catch((error) => {
  console.error(error);
  process.exitCode = 1;
});

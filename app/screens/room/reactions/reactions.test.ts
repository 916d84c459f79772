/*
 * Checks, with tables of cases, how reactors are named, how large the picker becomes and how many
 * quick reactions fit.
 */
import { setLanguage } from '@/i18n';

import { countQuickReactions } from '../messageActions/quickEmojis';
import { nameReactors } from './nameReactors';
import { getPickerSize } from './pickerSize';

// The expected names below are Chinese texts, so the language has to be set first.
beforeAll(() => setLanguage('zh-CN'));

// In the last case the user comes fourth and is only counted among the other 2.
it.each([
  [['bob'], 'bob'],
  [['me'], '我'],
  [['bob', 'me'], 'bob 和 我'],
  [['me', 'bob', 'eve'], '我, bob 和 eve'],
  [['a', 'b', 'c', 'me', 'd'], 'a, b, c 另有 2'],
])('names %j as "%s"', (usernames, text) => expect(nameReactors(usernames, 'me')).toBe(text));

// The margin is passed in, so the results don't depend on the platform's default.
it.each([
  [{ width: 360, height: 640 }, false, 40, { width: 320, height: 280 }],
  [{ width: 640, height: 360 }, false, 40, { width: 600, height: 280 }],
  [{ width: 375, height: 812 }, false, 20, { width: 355, height: 335 }],
  [{ width: 1280, height: 800 }, true, 20, { width: 400, height: 400 }],
])('fits the picker into %j', (window, isMasterDetail, margin, size) =>
  expect(getPickerSize(window, isMasterDetail, margin)).toEqual(size),
);

it.each([
  [{ width: 360, height: 640 }, false, 5],
  [{ width: 411, height: 731 }, false, 6],
  [{ width: 800, height: 1280 }, true, 6],
])('has room for quick reactions in %j', (window, isMasterDetail, count) =>
  expect(countQuickReactions(window, isMasterDetail)).toBe(count),
);

/*
 * Checks how foreign blocks become the shapes that the app draws. Each row of the table gives one
 * block and the part of its reading that matters; the last test covers input that yields nothing
 * and the difference between a message and a form.
 */
import { readBlocks } from './readBlocks';

const plain = (text: string) => ({ type: 'plain_text', text });
/**
 * The expected reading of a text object, markdown or not.
 */
const text = (words: string, isMarkdown = false) => ({ type: 'text', isMarkdown, text: words });
/**
 * No blockId of its own, so each case can add one and show which place wins.
 */
const pick = { type: 'static_select', actionId: 'a', options: [{ text: plain('One'), value: 1 }] };

describe('readBlocks', () => {
  it.each([
    [
      'a section hands its place to its accessory',
      {
        type: 'section',
        blockId: 'b',
        appId: 'app',
        text: { type: 'mrkdwn', text: '*hi*' },
        fields: [plain('f'), 7],
        accessory: { type: 'button', actionId: 'a', text: plain('Go'), value: 'v', style: 'danger' },
      },
      {
        text: text('*hi*', true),
        fields: [text('f')],
        accessory: { type: 'button', blockId: 'b', appId: 'app', text: 'Go', value: 'v', isPrimary: false },
      },
    ],
    [
      "an element's own place counts more in a row of actions",
      { type: 'actions', blockId: 'b', appId: 'app', elements: [{ ...pick, blockId: 'own' }] },
      {
        elements: [
          { type: 'staticSelect', blockId: 'own', appId: 'app', options: [{ label: 'One', value: 1 }] },
        ],
      },
    ],
    [
      "and the block's in a field",
      { type: 'input', blockId: 'b', label: plain('L'), element: { ...pick, blockId: 'own' } },
      { label: 'L', hint: '', element: { blockId: 'b' } },
    ],
    [
      'a context holds texts and pictures',
      { type: 'context', elements: [plain('x'), { type: 'image', imageUrl: '/p.png' }, { type: 'image' }] },
      { elements: [text('x'), { type: 'image', imageUrl: '/p.png' }] },
    ],
    [
      'a choice has a picture by a whole address alone',
      {
        type: 'actions',
        elements: [
          { ...pick, options: [{ imageUrl: 'thumbhash:/' }, { imageUrl: 'https://cdn.example/p.png' }] },
        ],
      },
      { elements: [{ options: [{ imageUrl: undefined }, { imageUrl: 'https://cdn.example/p.png' }] }] },
    ],
    [
      'a date begins with the day it names',
      { type: 'actions', elements: [{ type: 'datepicker', actionId: 'd', initial_date: '2026-03-09' }] },
      { elements: [{ type: 'datePicker', initialValue: '2026-03-09' }] },
    ],
    [
      'what is unknown or can report nothing is left out',
      { type: 'actions', elements: [{ type: 'lever', actionId: 'x' }, { type: 'button' }, null, pick] },
      { elements: [{ type: 'staticSelect' }] },
    ],
  ])('%s', (_, block, expected) => {
    // Read as a form, since a message would leave out the input block. The match is partial, so a
    // row names just the fields it is about, but the outer array must have exactly one block.
    const read = readBlocks([block], 'form');
    expect(read).toMatchObject([expected]);
  });

  it('leaves typing to forms, and passes over what is no block', () => {
    // The input is dropped here although its element is a menu: in a message the whole block goes,
    // whatever it holds.
    const blocks = [null, 'x', { type: 'input', element: pick }, { type: 'novelty' }, { type: 'divider' }];
    expect(readBlocks(blocks, 'message')).toEqual([{ type: 'divider' }]);
    // An object with a length is no array and must not be walked through.
    expect(readBlocks({ length: 3 }, 'message')).toEqual([]);
  });
});

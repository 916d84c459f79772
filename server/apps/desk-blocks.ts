/*
 * Builds the notice through which the desk is used: a greeting, some facts, sections with a select
 * or date picker, a row of buttons and a footer. Nothing is kept here, and each call makes fresh
 * blocks. The action ids come back as `actionId` in `chooseInMessage` of sample-desk, which finds
 * the control by them and words its reply with the control's own texts.
 */
import { pictureAddress } from '../seeds/pictures';
import type { Block, BlockElement } from '../workspace/types';
import { button, markdown, plain, select } from './elements';
import { lampNames } from './loan-form';

/** The notice on which people do with a tap what they would otherwise ask for. */
export function deskBlocks(appId: string): Block[] {
  const section = (blockId: string, text: string, accessory?: BlockElement): Block => ({
    type: 'section',
    blockId,
    text: markdown(text),
    accessory,
  });
  // Action ids must differ within the notice, since the first control that matches is taken. Only
  // `borrow` has a branch of its own there, which opens the loan form; the others get a reply in
  // the thread.
  const blocks: Block[] = [
    section('welcome', '**样机服务台**\n借样机、约参观、报修，点一下就好。', {
      type: 'image',
      imageUrl: pictureAddress('cat'),
    }),
    {
      type: 'section',
      blockId: 'facts',
      fields: [markdown('**开放** 9:30–18:00'), plain('地点 二楼样品间')],
    },
    { type: 'divider' },
    section(
      'more',
      '更多服务',
      select('overflow', 'service', '更多服务', { repair: '报修', clean: '清洁', invoice: '开收据' }),
    ),
    section('visit', '预约参观', {
      type: 'datepicker',
      actionId: 'visit',
      placeholder: plain('选择参观日期'),
    }),
    section('favourite', '最想先看哪一款？', select('static_select', 'favourite', '选一款', lampNames)),
    section(
      'time',
      '什么时候方便？',
      select('select_input', 'time', '选择时段', { morning: '上午', noon: '中午', afternoon: '下午' }),
    ),
    section(
      'topics',
      '想了解什么？',
      select('multi_static_select', 'topics', '可多选', { light: '光线', material: '材质', price: '价格' }),
    ),
    {
      type: 'actions',
      blockId: 'quick',
      elements: [
        button('borrow', '借样机', { style: 'primary' }),
        ...Object.entries({
          return: '归还样机',
          extend: '延期一周',
          stock: '查询库存',
          call: '呼叫同事',
          thanks: '说声谢谢',
        }).map(([actionId, text]) => button(actionId, text, { style: 'secondary' })),
      ],
    },
    { type: 'image', blockId: 'room', imageUrl: pictureAddress('shelves') },
    {
      type: 'context',
      blockId: 'footer',
      elements: [
        { type: 'image', imageUrl: pictureAddress('cat') },
        markdown('由 *样机服务台* 提供，豆包监督'),
      ],
    },
  ];
  // Set in one place, so that a block added above can't lack the app's id.
  return blocks.map((block) => ({ ...block, appId }));
}

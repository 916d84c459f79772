/*
 * Describes the loan form as data and reads back what was entered. `loanForm` draws it for one
 * lamp; on submission `readLoan` turns the nested state into a flat `Loan`, `findErrors` checks
 * it, and `needsApproval` decides whether the form has to be shown again with a field for the
 * approver. No entry is stored here, so each step works from what is passed in. The action ids of
 * the inputs tie the two sides together, as `readLoan` looks the entries up by them.
 */
import { asRecord } from '../calls/params';
import { pictureAddress } from '../seeds/pictures';
import type { Block, BlockElement } from '../workspace/types';
import { button, markdown, plain, select } from './elements';
import type { View } from './types';

const lamps: Record<string, { name: string; stock: number }> = {
  mist: { name: '晨雾灯', stock: 12 },
  cloud: { name: '云朵夜灯', stock: 5 },
  clip: { name: '阅读夹灯', stock: 1 },
};

export const lampNames = Object.fromEntries(Object.entries(lamps).map(([id, { name }]) => [id, name]));

/**
 * The keys are what a submission carries and what the desk's message puts after the `@`; the names
 * are for the list in the form.
 */
const approvers = { hejing: '何静', luoyi: '罗毅', fanghai: '方海' };

/** More than this many need somebody's approval. */
const FREELY_LENT = 2;
export const APPROVAL_BLOCK = 'lamp-with-approval';
const WEEK = 7 * 24 * 60 * 60 * 1000;

/** "YYYY-MM-DD" in the server's own time zone. */
const dayOf = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

export interface Loan {
  lamp: { name: string; stock: number };
  purpose: string;
  count: number;
  returnBy: string;
  approver: string;
}

/** The form's entries come by block and, inside it, by action. */
export function readLoan(state: unknown): Loan {
  // Drops the block level: `{a: {count: '3'}, b: {purpose: 'x'}}` becomes `{count: '3', purpose:
  // 'x'}`. Of an action id used in two blocks only the later entry would be left, so ids must be
  // unique within the form.
  const entries: Record<string, unknown> = Object.assign({}, ...Object.values(asRecord(state)).map(asRecord));
  // A missing count becomes NaN, a missing purpose or date an empty string; `findErrors` refuses
  // all three.
  return {
    lamp: findLamp(entries.lamp),
    purpose: String(entries.purpose ?? '').trim(),
    count: Number(entries.count),
    returnBy: String(entries.returnBy ?? ''),
    approver: String(entries.approver ?? ''),
  };
}

/**
 * A missing or unknown id gives the values of `mist`, written out a second time, so a change of
 * its name or stock belongs in both places.
 */
export const findLamp = (id: unknown) => lamps[String(id)] ?? { name: '晨雾灯', stock: 12 };

/**
 * Holds for 3 lamps without an approver, and no longer once `hejing` is submitted with them, which
 * ends the second round.
 */
export const needsApproval = ({ count, approver }: Loan) => count > FREELY_LENT && !approver;

export function findErrors({ lamp, purpose, count, returnBy }: Loan): Record<string, string> {
  // Later entries win: 20 of a lamp with 12 in stock passes the integer test and gets the message
  // about the stock. Dates are compared as strings, which works because `dayOf` puts the year
  // first and pads month and day; today itself is accepted.
  return {
    ...(!purpose && { purpose: '请写明用途' }),
    ...(!(Number.isInteger(count) && count > 0) && { count: '请填写大于 0 的整数' }),
    ...(count > lamp.stock && { count: `${lamp.name}只剩 ${lamp.stock} 台` }),
    ...(returnBy < dayOf(new Date()) && { returnBy: '归还日期不能早于今天' }),
  };
}

export function loanForm(id: string, { name, stock }: Loan['lamp'], asksApproval = false): View {
  const nextWeek = dayOf(new Date(Date.now() + WEEK));
  return {
    id,
    title: plain(asksApproval ? '借样机（需批准）' : '借样机'),
    close: { type: 'button', text: plain('取消') },
    submit: { type: 'button', text: plain('提交') },
    blocks: [
      {
        type: 'section',
        // Comes back with the choice, so that the form stays as long as it was.
        blockId: asksApproval ? APPROVAL_BLOCK : 'lamp',
        text: markdown(`**${name}** 现有 ${stock} 台可借`),
        accessory: select('static_select', 'lamp', '换一款', lampNames),
      },
      input('用途', { type: 'plain_text_input', actionId: 'purpose', placeholder: plain('例如：门店陈列') }),
      input(
        '台数',
        { type: 'plain_text_input', actionId: 'count', placeholder: plain('1'), initialValue: '1' },
        { hint: plain(`超过 ${FREELY_LENT} 台需要批准`) },
      ),
      ...(asksApproval
        ? [input('批准人', select('static_select', 'approver', '选择批准人', approvers, 'hejing'))]
        : []),
      input('归还日期', {
        type: 'datepicker',
        actionId: 'returnBy',
        placeholder: plain('选择日期'),
        initial_date: nextWeek,
        initialValue: nextWeek,
      }),
      input(
        '领取方式',
        select(
          'select_input',
          'delivery',
          '选择方式',
          { pickup: '到仓库自取', courier: '快递寄送' },
          'pickup',
        ),
      ),
      input(
        '配件',
        select('multi_static_select', 'extras', '可多选', {
          shade: '备用灯罩',
          adapter: '转换插头',
          box: '礼盒包装',
        }),
      ),
      input(
        '备注',
        { type: 'plain_text_input', actionId: 'note', placeholder: plain('选填'), multiline: true },
        { description: plain('收件地址、特殊要求等') },
      ),
      { type: 'divider' },
      {
        type: 'actions',
        blockId: 'help',
        elements: [button('rules', '查看借用须知', { style: 'secondary' })],
      },
    ],
  };
}

export const loanRules = (id: string): View => ({
  id,
  title: plain('借用须知'),
  close: { type: 'button', text: plain('知道了') },
  blocks: [
    {
      type: 'section',
      text: markdown('1. 轻拿轻放，**不要**自行拆机\n2. 归还时带齐配件\n3. 延期请提前一天说'),
    },
    { type: 'image', imageUrl: pictureAddress('shelves') },
  ],
});

const input = (label: string, element: BlockElement, more: Partial<Block> = {}): Block => ({
  type: 'input',
  blockId: `loan-${element.actionId}`,
  label: plain(label),
  element,
  ...more,
});

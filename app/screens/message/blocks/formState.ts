/*
 * Holds the state of an open form as pure functions. openForm reads the first blocks and their
 * initial values, changeForm takes in each entry and each answer, and toViewState turns the values
 * into the shape that is sent. Maps are copied, never changed in place, so that React notices
 * every change.
 */
import type { FormData, InteractionAnswer, ViewState } from '@/sync/blocks';

import type { KeptValue, KitEvent } from './KitContext';
import { type KitBlock, type KitElement, readBlocks } from './readBlocks';

export type FormState = {
  data: FormData;
  blocks: KitBlock[];
  /** By action. */
  values: ReadonlyMap<string, KeptValue>;
  /**
   * Also by action, so one entry can clear its own complaint.
   */
  errors: ReadonlyMap<string, string>;
};

/** Nothing that the app asks for is ever taken out of the values: what was entered outlives every answer. */
export type FormEvent = { type: 'kept'; event: KitEvent } | { type: 'answered'; answer: InteractionAnswer };

/**
 * An element with an empty initial value gets no entry until it is used.
 */
function readInitialValues(blocks: KitBlock[]): [string, KeptValue][] {
  const elements = blocks.flatMap((block): KitElement[] => {
    if (block.type === 'input') return [block.element];
    return 'elements' in block ? block.elements : [];
  });
  return elements.flatMap((element): [string, KeptValue][] =>
    'actionId' in element && element.initialValue
      ? [[element.actionId, { blockId: element.blockId, value: element.initialValue }]]
      : [],
  );
}

/**
 * Anything but an object counts as no errors.
 */
function readErrors(errors: unknown): Map<string, string> {
  const pairs = typeof errors === 'object' && errors !== null ? Object.entries(errors) : [];
  return new Map(pairs.map(([actionId, text]) => [actionId, String(text)]));
}

export function openForm(data: FormData): FormState {
  const blocks = readBlocks(data.view?.blocks, 'form');
  return { data, blocks, values: new Map(readInitialValues(blocks)), errors: new Map() };
}

export function changeForm(state: FormState, change: FormEvent): FormState {
  if (change.type === 'kept') {
    const { actionId, blockId, value } = change.event;
    // The complaint was about what stood there before.
    const errors = new Map(state.errors);
    errors.delete(actionId);
    return { ...state, errors, values: new Map(state.values).set(actionId, { blockId, value }) };
  }
  // The type only chooses the branch and must not end up in the form's data.
  const { type, ...answer } = change.answer;
  // New errors replace the old ones as a whole.
  if (type === 'errors') return { ...state, errors: readErrors(answer.errors) };
  // Later entries win in a Map, so state.values comes last: a typed 5 stays although the new view
  // offers 2.
  const blocks = readBlocks(answer.view?.blocks, 'form');
  return {
    ...state,
    data: { ...state.data, ...answer },
    blocks,
    values: new Map([...readInitialValues(blocks), ...state.values]),
  };
}

/** The values as the app reads them. */
export function toViewState(values: FormState['values']): ViewState {
  // Actions of one block share a record: name in name-block becomes { 'name-block': { name: 'Lamp'
  // } }. Those without a block go under default.
  const blocks = new Map<string, [string, unknown][]>();
  for (const [actionId, { blockId = 'default', value }] of values) {
    blocks.set(blockId, [...(blocks.get(blockId) ?? []), [actionId, value]]);
  }
  return Object.fromEntries([...blocks].map(([blockId, entries]) => [blockId, Object.fromEntries(entries)]));
}

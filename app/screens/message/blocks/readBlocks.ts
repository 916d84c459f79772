/*
 * Turns the untyped blocks that an app sends into a closed set of types that can be drawn without
 * further checks. readBlocks takes the list, readBlock one block, readElement what it holds, and
 * readControl the elements that can be used. Each of these steps answers undefined for what it
 * does not know, and the callers filter that out or leave the part empty, so one broken piece does
 * not cost the rest.
 */
import { isWholeAddress } from '@/client/credentials';
import { isRecord } from '@/lib/shapes';
import type { Choice } from '@/ui/MultiSelect';

export type KitText = { type: 'text'; isMarkdown: boolean; text: string };

/** What every control says of itself when it is used. */
type Control = { actionId: string; blockId?: string; appId?: string; initialValue?: unknown };

export type KitImage = { type: 'image'; imageUrl: string };

/**
 * The shared part says which action is meant and where it stands; the type then decides which
 * further fields exist.
 */
export type KitControl = Control &
  (
    | { type: 'button'; text: string; value: unknown; isPrimary: boolean }
    | { type: 'overflow'; options: (Choice & { content: KitText })[] }
    | { type: 'datePicker'; placeholder: string }
    | { type: 'staticSelect' | 'multiStaticSelect' | 'selectInput'; options: Choice[]; placeholder: string }
    | { type: 'plainInput'; placeholder: string; isMultiline: boolean }
  );

/**
 * Texts and pictures have no actionId, so code that looks for values has to test for it first.
 */
export type KitElement = KitText | KitImage | KitControl;

export type KitBlock =
  | { type: 'section'; text?: KitText; fields: KitText[]; accessory?: KitElement }
  | { type: 'actions'; elements: KitElement[] }
  | { type: 'context'; elements: KitElement[] }
  | { type: 'divider' }
  | KitImage
  | { type: 'input'; element: KitElement; label: string; description: string; hint: string };

/** Only a form can keep what is typed. */
export type Surface = 'message' | 'form';

/**
 * Data from outside: nothing about a field is known until it has been tested.
 */
type Foreign = Record<string, unknown>;

/**
 * Anything that is not an array reads as empty, and entries that are no records are skipped.
 */
const toRecords = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);
const toText = (value: unknown) => (typeof value === 'string' ? value : undefined);
/**
 * As a type guard it also takes undefined out of the array's type after a filter.
 */
const isKnown = <Item>(item: Item | undefined): item is Item => item !== undefined;

/** The words of a text object, where markup has no place. */
export function textParser(...texts: unknown[]): string {
  // Further arguments are ignored. A missing object or a text that is not a string gives an empty
  // string, so callers never meet undefined.
  const [first] = texts;
  return (isRecord(first) && toText(first.text)) || '';
}

const readText = (value: unknown): KitText => ({
  type: 'text',
  isMarkdown: isRecord(value) && value.type === 'mrkdwn',
  text: textParser(value),
});

/**
 * A picture without an address is left out, not drawn empty.
 */
const readImage = ({ imageUrl }: Foreign): KitImage | undefined =>
  typeof imageUrl === 'string' && imageUrl ? { type: 'image', imageUrl } : undefined;

/**
 * Label is the bare text, while content remembers whether it was markdown. A choice stays when its
 * imageUrl is not a whole address and just loses the picture.
 */
const readOptions = (options: unknown) =>
  toRecords(options).map(({ text, value, imageUrl }) => ({
    label: textParser(text),
    content: readText(text),
    value,
    imageUrl: typeof imageUrl === 'string' && isWholeAddress(imageUrl) ? imageUrl : undefined,
  }));

function readControl(element: Foreign, surface: Surface): KitControl | undefined {
  const { type, text, placeholder, options, actionId, initialValue } = element;
  // Without an action a control could not report its use, so it is dropped.
  if (typeof actionId !== 'string') return undefined;
  // A place that is not a string becomes undefined here, while the initial value passes through
  // untested.
  const control = {
    actionId,
    blockId: toText(element.blockId),
    appId: toText(element.appId),
    initialValue,
  };
  switch (type) {
    case 'button': {
      // A button without a style counts as primary; any other style, such as danger, does not.
      const isPrimary = element.style === undefined || element.style === 'primary';
      return { ...control, type, text: textParser(text), value: element.value, isPrimary };
    }
    case 'overflow':
      return { ...control, type, options: readOptions(options) };
    case 'datepicker':
      // The date has a field of its own, initial_date, which goes before initialValue unless it is
      // empty. It must come after the spread, or the shared value would overwrite it.
      return {
        ...control,
        type: 'datePicker',
        placeholder: textParser(placeholder),
        initialValue: element.initial_date || initialValue,
      };
    case 'static_select':
    case 'multi_static_select':
    case 'select_input': {
      const choice = { options: readOptions(options), placeholder: textParser(placeholder) };
      // The constant types let kinds[type] keep the exact names that the union asks for.
      const kinds = {
        static_select: 'staticSelect',
        multi_static_select: 'multiStaticSelect',
        select_input: 'selectInput',
      } as const;
      return { ...control, ...choice, type: kinds[type] };
    }
    case 'plain_text_input':
      // Nothing in a message would keep the typed words.
      if (surface === 'message') return undefined;
      return {
        ...control,
        type: 'plainInput',
        placeholder: textParser(placeholder),
        isMultiline: Boolean(element.multiline),
      };
  }
}

function readElement(element: unknown, surface: Surface): KitElement | undefined {
  if (!isRecord(element)) return undefined;
  // Texts are sorted out first because they have no actionId and readControl would drop them.
  if (element.type === 'mrkdwn' || element.type === 'plain_text') return readText(element);
  return element.type === 'image' ? readImage(element) : readControl(element, surface);
}

function readBlock(block: Foreign, surface: Surface): KitBlock | undefined {
  const { type, blockId, appId } = block;
  // What an element says of its place counts more than what its block says.
  const readHeld = (element: unknown) =>
    readElement(isRecord(element) && { blockId, appId, ...element }, surface);
  switch (type) {
    case 'section':
      // A section stays even if its accessory cannot be read; that field is then undefined.
      return {
        type,
        text: isRecord(block.text) ? readText(block.text) : undefined,
        fields: toRecords(block.fields).map(readText),
        accessory: readHeld(block.accessory),
      };
    case 'actions':
      return { type, elements: toRecords(block.elements).map(readHeld).filter(isKnown) };
    case 'context': {
      // Unlike a row of actions, a context does not hand its place on to what it holds.
      const elements = toRecords(block.elements).map((element) => readElement(element, surface));
      return { type, elements: elements.filter(isKnown) };
    }
    case 'divider':
      return { type };
    case 'image':
      return readImage(block);
    case 'input': {
      // The whole block goes in a message, label included, even if its element could be shown
      // there.
      if (surface === 'message' || !isRecord(block.element)) return undefined;
      // The spread order is the reverse of readHeld: the block's place overrides the element's
      // own, so with b on the block and own on the element, the value is filed under b.
      const element = readElement({ ...block.element, blockId, appId }, surface);
      const [label, description, hint] = [block.label, block.description, block.hint].map((text) =>
        textParser(text),
      );
      // A label without an element would be of no use, so the block is left out with it. The
      // assertions hold because map returns as many strings as it was given.
      return element && { type, element, label: label!, description: description!, hint: hint! };
    }
  }
}

/** The blocks that an app put into a message or a form. What is unknown or broken is left out. */
export const readBlocks = (blocks: unknown, surface: Surface): KitBlock[] =>
  toRecords(blocks)
    .map((block) => readBlock(block, surface))
    .filter(isKnown);

import { createContext, useContext, useState } from 'react';

import type { Attachment } from '@/database';

import type { KitControl, KitElement } from './readBlocks';

/** What a user did with a control. */
export type KitEvent = { actionId: string; blockId?: string; appId?: string; value: unknown };

export type KeptValue = Pick<KitEvent, 'blockId' | 'value'>;

type Kit = {
  /** Tells the app on the server. */
  act?: (event: KitEvent) => Promise<unknown>;
  /** Puts a value among those that a form will send. */
  keep?: (event: KitEvent) => void;
  /** The kept values by action. */
  values?: ReadonlyMap<string, KeptValue>;
  /** What is wrong with them, by action. */
  errors?: ReadonlyMap<string, string>;
  /** Opens a picture. */
  showAttachment?: (attachment: Attachment) => void;
};

/** What surrounds a list of blocks: a message, which only acts, or a form. */
export const KitContext = createContext<Kit>({});

/** Where an element stands. A field's value waits for its form to be sent; elsewhere each use is told at once. */
export type Place = 'section' | 'actions' | 'context' | 'field';

export function useControl({ actionId, blockId, appId, initialValue }: KitControl, place: Place) {
  const { act, keep, values, errors } = useContext(KitContext);
  const [isLoading, setLoading] = useState(false);
  const isTold = place === 'section' || place === 'actions';

  const kept = values?.get(actionId)?.value;
  const given = kept === undefined ? initialValue : kept;
  // A message keeps no values. What was chosen stays shown until the app says something else.
  const key = JSON.stringify(given);
  const [chosen, setChosen] = useState<{ over: string | undefined; value: unknown }>();
  const value = chosen && chosen.over === key ? chosen.value : given;

  const send = async (event: KitEvent, onTaken?: () => void) => {
    setLoading(true);
    try {
      await act?.(event);
      onTaken?.();
    } catch {
      // The control can be used again.
    } finally {
      setLoading(false);
    }
  };

  return {
    value,
    error: errors?.get(actionId),
    isLoading,
    isInForm: Boolean(keep),

    /** For a control that shows what was chosen. */
    choose(value: unknown) {
      const event = { actionId, blockId, appId, value };
      if (keep) keep(event);
      else setChosen({ over: key, value });
      if (isTold) void send(event);
    },
    /** For one that does not. */
    press(value: unknown) {
      const event = { actionId, blockId, appId, value };
      if (isTold) void send(event, () => keep?.(event));
      else keep?.(event);
    },
  };
}

export function useControlError(element: KitElement): string | undefined {
  const { errors } = useContext(KitContext);
  return 'actionId' in element ? errors?.get(element.actionId) : undefined;
}

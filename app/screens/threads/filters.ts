import type { TextKey } from '@/i18n';

type Texts = {
  /** As one of the choices. */ option: TextKey;
  /** Of what is shown. */ shown: TextKey;
  /** Where nothing is. */ none: TextKey;
};

/** Which of a room's threads can be shown. */
export const FILTERS = {
  all: { option: 'All', shown: 'Threads_displaying_all', none: 'No_threads' },
  following: { option: 'Following', shown: 'Threads_displaying_following', none: 'No_threads_following' },
  unread: { option: 'Unread', shown: 'Threads_displaying_unread', none: 'No_threads_unread' },
} satisfies Record<string, Texts>;

export type Filter = keyof typeof FILTERS;

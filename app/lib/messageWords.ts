import i18n from '@/i18n';

/** What a message says where it isn't drawn itself. Of a call the server tells no words. */
export const messageWords = ({ t, msg }: { t?: unknown; msg?: string | null }): string =>
  msg || (t === 'jitsi_call_started' ? i18n.t('Video_call') : '');

import { redactFields, redactStack, redactText } from './redact';
import type { KeptEntry, ReportEntry, Reporting, ReportSink } from './reporting.types';

const KEPT_ENTRIES = 200;

let kept: readonly KeptEntry[] = [];
let sink: ReportSink | undefined;

function withoutSecrets(entry: ReportEntry): ReportEntry {
  switch (entry.kind) {
    case 'error': {
      // A parser's complaint quotes what it was given, which may be somebody's message.
      const hideQuotes = (text: string) =>
        entry.name === 'SyntaxError' ? text.replace(/"[^]*"|'[^]*'/g, '"…"') : text;
      return {
        ...entry,
        message: redactText(hideQuotes(entry.message)),
        stack: entry.stack && redactStack(entry.stack, entry.message),
        details: redactFields(entry.details),
      };
    }
    case 'event':
      return { ...entry, params: entry.params && redactFields(entry.params) };
    case 'screen':
      return entry;
  }
}

export const reporting: Reporting = {
  record(entry) {
    const keptEntry = { ...withoutSecrets(entry), at: Date.now() };
    kept = [...kept, keptEntry].slice(-KEPT_ENTRIES);
    return keptEntry;
  },

  send: (entry) => sink?.(entry),

  latest: () => kept,

  setSink(newSink) {
    sink = newSink;
  },
};

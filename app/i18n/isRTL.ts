const RIGHT_TO_LEFT = ['ar', 'ckb', 'fa', 'he', 'ks', 'lrc', 'mzn', 'ps', 'ug', 'ur', 'yi'];

/** Whether a language is written from right to left. The tag's letter case counts. */
export const isRTL = (language?: string): boolean =>
  language !== undefined && RIGHT_TO_LEFT.includes(language);

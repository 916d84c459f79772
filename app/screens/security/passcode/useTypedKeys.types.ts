/** Hears the digits and the backspace key of a keyboard, the latter as "". */
export type UseTypedKeys = (onKey: (digit: string) => void) => void;

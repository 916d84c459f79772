/** Has a screen reader say a text once it has finished what it is saying. */
export type Announce = (text: string) => void;

/** Leaves nothing of what was announced for a screen reader to find. */
export type Hush = () => void;

/** While the work goes on, whoever closes or reloads the page is asked first: it would be lost. */
export type AskToStay = (work: Promise<unknown>) => void;

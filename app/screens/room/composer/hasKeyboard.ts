/** Whether the user most likely types on keys and points with a mouse. */
export const hasKeyboard: boolean = false;

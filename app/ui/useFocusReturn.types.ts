/** Gives the focus back to what has opened this part of the screen, where it goes together with the focus. */
export type UseFocusReturn = () => void;

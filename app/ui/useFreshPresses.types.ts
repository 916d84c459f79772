/**
 * For what opens under a finger by a long press: lets nothing be pressed before that finger is lifted, while it is
 * `active`.
 */
export type UseFreshPresses = (active?: boolean) => void;

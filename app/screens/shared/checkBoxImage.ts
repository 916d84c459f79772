const ticked = require('@/static/images/checkbox_seleted.png') as number;
const empty = require('@/static/images/checkbox_unseleted.png') as number;

/** Of the round box at rows and lists that can be chosen. */
export const checkBoxImage = (isTicked: boolean) => (isTicked ? ticked : empty);

/** A tablet's window wider than this shows the rooms list beside the room. */
export const MIN_WIDTH_MASTER_DETAIL_LAYOUT = 700;
/** How wide the rooms list is there. */
export const MAX_SIDEBAR_WIDTH = 321;
export const MAX_SCREEN_CONTENT_WIDTH = '50%';

const fitsByItself = CSS.supports('field-sizing', 'content');

/** What each field held when it was last measured. */
const measured = new WeakMap<HTMLTextAreaElement, string>();

/** Lets the field be as high as its text. Measuring lays the whole page out, so that is done where a line may have come or gone. */
export function fitHeight(field: HTMLTextAreaElement, isNewWidth = false) {
  const { style, value } = field;
  // Empty, it is one line high. A placeholder would count, and takes several lines in some languages.
  if (fitsByItself) {
    style.setProperty('field-sizing', value ? 'content' : 'fixed');
    return;
  }
  const last = measured.get(field);
  measured.set(field, value);
  if (!value) {
    style.height = '';
    return;
  }
  const canShrink = isNewWidth || !last || !value.startsWith(last);
  if (!canShrink && field.scrollHeight <= parseFloat(style.height)) return;
  // Its place keeps its height meanwhile: the messages above would get it for a moment, and be moved for that.
  const place = field.parentElement!;
  place.style.minHeight = `${place.offsetHeight}px`;
  // Without a height of its own it would fill that place, and never shrink.
  style.height = '0';
  style.height = `${field.scrollHeight}px`;
  place.style.minHeight = '';
}

const area = document.createElement('textarea');

/**
 * What the markdown parser asks of its table of HTML's named characters, such as "&copy;". The browser has the same table,
 * which so need not be downloaded. Within this element all is text, whatever it says.
 */
export function decodeHTMLStrict(name: string): string {
  area.innerHTML = name;
  const text = area.textContent;
  // Of an unknown name the browser may take the beginning for an old one: "&notit;" is no "¬it;".
  return text.endsWith(';') && text !== ';' ? name : text;
}

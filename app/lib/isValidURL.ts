const HOST = String.raw`(?:(?:[a-z\d]+(?:-+[a-z\d]+)*\.)+[a-z]{2,}|\d{1,3}(?:\.\d{1,3}){3})`;
const PATH = String.raw`(?::\d+)?(?:/[-a-z\d%_.~+]*)*`;
const END = String.raw`(?:\?[;&a-z\d%_.~+=-]*)?(?:#[-a-z\d_]*)?`;
const ADDRESS = new RegExp(`^(?:https?://)?${HOST}${PATH}${END}$`, 'i');

/** Whether the whole text is the address of a web page, with or without its scheme. */
export const isValidURL = (text: string) => ADDRESS.test(text);

const MAINLAND_MOBILE = /^1(?:3\d|4[014-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/;

/** Whether a text is exactly a mainland mobile number, without country code or blanks. */
export const isMobile = (text: string) => MAINLAND_MOBILE.test(text);

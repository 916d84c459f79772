import { PixelRatio } from 'react-native';

/** The height of a row of text for the size of text that the user has set on the phone. */
export const growWithText = (height: number) => height * Math.max(1, PixelRatio.getFontScale());

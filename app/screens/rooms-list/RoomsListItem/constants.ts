import { PixelRatio } from 'react-native';

/** Lists lay their rows out by it, without measuring. */
export const ROW_HEIGHT = 60 * PixelRatio.getFontScale();

import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Takes a JPEG picture of a part of the screen, and answers where it is found. */
export type TakePicture = (view: RefObject<View | null>) => Promise<string>;

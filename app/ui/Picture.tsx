/*
 * Hands a picture to the image component, with null for a missing address.
 */
import { Image } from 'expo-image';

import type { PictureComponent } from './Picture.types';

export const Picture: PictureComponent = ({ source, ...props }) => (
  <Image source={source.uri ? source : null} {...props} />
);

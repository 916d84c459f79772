/*
 * Captures the native view as a JPEG at quality 0.9.
 */
import { captureRef } from 'react-native-view-shot';

import type { TakePicture } from './viewPicture.types';

export const takePicture: TakePicture = (view) => captureRef(view, { format: 'jpg', quality: 0.9 });

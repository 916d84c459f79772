import type { ImageProps } from 'expo-image';
import type { ComponentType } from 'react';

/** Without an address, the place is held for it. */
export type PictureSource = { uri?: string; headers?: Record<string, string> };

type Props = Omit<ImageProps, 'source'> & { source: PictureSource };

/** A picture whose address may hold the user's login. */
export type PictureComponent = ComponentType<Props>;

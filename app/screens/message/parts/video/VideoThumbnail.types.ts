import type { ComponentType } from 'react';

import type { Size } from '@/ui/ImageViewer/zoom';

export type VideoThumbnailProps = {
  source: { uri: string; headers?: Record<string, string> };
  /** The first picture of the video is known. Not called when none can be made. */
  onLoad: (size: Size) => void;
  /** Nothing more is loaded, whether there is a picture or not. */
  onEnd?: () => void;
};

/** Whether the first picture of a video is there at once. */
export type HasThumbnail = (uri: string) => boolean;

/** Fills its parent with the first picture of a video that need not be on the device. */
export type VideoThumbnailComponent = ComponentType<VideoThumbnailProps>;

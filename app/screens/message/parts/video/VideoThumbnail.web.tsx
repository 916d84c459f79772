import type { VideoThumbnailComponent } from './VideoThumbnail.types';

/** A browser shows the picture by itself, and loads little more of the video than that. */
export const VideoThumbnail: VideoThumbnailComponent = ({ source, onLoad }) => (
  <video
    // Some browsers draw nothing at the very start.
    src={`${source.uri}#t=0.001`}
    preload="metadata"
    muted
    playsInline
    tabIndex={-1}
    aria-hidden
    onLoadedData={({ currentTarget: { videoWidth: width, videoHeight: height } }) => {
      if (width && height) onLoad({ width, height });
    }}
    style={{
      position: 'absolute',
      inset: 0,
      width: '100%',
      height: '100%',
      objectFit: 'cover',
      pointerEvents: 'none',
    }}
  />
);

import type { VideoThumbnailComponent } from './VideoThumbnail.types';

/** Browsers needn't say that they have enough. */
const LONGEST_REST = 10_000;

/** It loads on for a while after the picture is there, and may rest before. */
const isDone = ({ readyState, networkState }: HTMLVideoElement) =>
  readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && networkState !== HTMLMediaElement.NETWORK_LOADING;

/** A browser shows the picture by itself, and loads little more of the video than that. */
export const VideoThumbnail: VideoThumbnailComponent = ({ source, onLoad, onEnd }) => (
  <video
    // Some browsers draw nothing at the very start.
    src={`${source.uri}#t=0.001`}
    preload="metadata"
    muted
    playsInline
    tabIndex={-1}
    aria-hidden
    onLoadedData={({ currentTarget: video }) => {
      const { videoWidth: width, videoHeight: height } = video;
      if (width && height) onLoad({ width, height });
      setTimeout(() => onEnd?.(), isDone(video) ? 0 : LONGEST_REST);
    }}
    onSuspend={({ currentTarget }) => isDone(currentTarget) && onEnd?.()}
    onError={onEnd}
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

import { type CSSProperties, useEffect, useRef, useState } from 'react';

import { guardLogin } from '@/platform/guardLogin';

import type { HasThumbnail, VideoThumbnailComponent } from './VideoThumbnail.types';

/** Browsers needn't say that they have enough. */
const LONGEST_REST = 10_000;

/** It loads on for a while after the picture is there, and may rest before. */
const isDone = ({ readyState, networkState }: HTMLVideoElement) =>
  readyState >= HTMLMediaElement.HAVE_CURRENT_DATA && networkState !== HTMLMediaElement.NETWORK_LOADING;

/** Some browsers give no picture out before the video has played, and none gives out what another server sent. */
function copyPicture(video: HTMLVideoElement, canvas: HTMLCanvasElement): boolean {
  const scale = Math.min(1, (canvas.clientWidth * devicePixelRatio) / video.videoWidth);
  canvas.width = video.videoWidth * scale;
  canvas.height = video.videoHeight * scale;
  try {
    const context = canvas.getContext('2d')!;
    context.drawImage(video, 0, 0, canvas.width, canvas.height);
    return context.getImageData(0, 0, 1, 1).data[3] === 255;
  } catch {
    return false;
  }
}

const style: CSSProperties = {
  position: 'absolute',
  inset: 0,
  width: '100%',
  height: '100%',
  objectFit: 'cover',
  pointerEvents: 'none',
};

export const hasThumbnail: HasThumbnail = () => false;

/**
 * A browser finds the picture by itself, and loads little more of the video than that. Then it is copied, and the video goes with
 * its address, which may hold the login.
 */
export const VideoThumbnail: VideoThumbnailComponent = ({ source, onLoad, onEnd }) => {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [isCopied, setCopied] = useState(false);
  useEffect(guardLogin, []);
  const rest = (video: HTMLVideoElement) =>
    void setTimeout(() => onEnd?.(), isDone(video) ? 0 : LONGEST_REST);
  return (
    <>
      <canvas ref={canvas} style={style} />
      {!isCopied && (
        <video
          // Some browsers draw nothing at the very start.
          src={`${source.uri}#t=0.001`}
          preload="metadata"
          muted
          playsInline
          tabIndex={-1}
          aria-hidden
          onLoadedMetadata={({ currentTarget: { videoWidth: width, videoHeight: height } }) => {
            if (width && height) onLoad({ width, height });
          }}
          onLoadedData={({ currentTarget: video }) => {
            if (copyPicture(video, canvas.current!)) {
              video.removeAttribute('src');
              video.load();
              setCopied(true);
              onEnd?.();
            } else {
              rest(video);
            }
          }}
          // On iPhones it may rest for good once it knows the size.
          onSuspend={({ currentTarget }) => rest(currentTarget)}
          onError={onEnd}
          style={style}
        />
      )}
    </>
  );
};

import type { VideoPlayer, VideoPlayerStatus, VideoView } from 'expo-video';
import { type RefObject, useEffect, useEffectEvent } from 'react';

export type VideoOutcome = 'seen' | /** Only its sound can be played. */ 'heard' | 'failed';

/** Tells what becomes of a video. */
export function useVideoReport(
  player: VideoPlayer,
  view: RefObject<VideoView | null>,
  onOutcome: (outcome: VideoOutcome) => void,
) {
  const report = useEffectEvent((status: VideoPlayerStatus) => {
    if (status === 'error') onOutcome('failed');
    if (status !== 'readyToPlay') return;
    // A browser that doesn't know how the pictures are written plays the sound without a word. Phones have no such width.
    const element: Partial<HTMLVideoElement> | null | undefined = view.current?.nativeRef.current;
    onOutcome(element?.videoWidth === 0 ? 'heard' : 'seen');
  });
  useEffect(() => {
    const subscription = player.addListener('statusChange', ({ status }) => report(status));
    report(player.status);
    return () => subscription.remove();
  }, [player]);
}

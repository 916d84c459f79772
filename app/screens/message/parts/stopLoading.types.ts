import type { View } from 'react-native';

/** Ends what a picture or video in this frame still loads, if the frame has gone from the screen. */
export type StopLoading = (frame: View | null) => void;

// Loaded as one: what plays videos in a browser is large, and stays out of the first download only as long as a single
// place asks for it.
export { AttachedVideo } from './AttachedVideo';
export { KeptVideo } from './KeptVideo';
export { VideoPlayerView } from './VideoPlayerView';

export { SuggestionStrip } from './SuggestionStrip';
export type { Previews } from './tracker';
export { useSuggestions } from './useSuggestions';
export { runPreview } from './runPreview';
export { findTrigger } from './trigger';

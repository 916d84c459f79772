export { SuggestionStrip } from './SuggestionStrip';
export { useSuggestions } from './useSuggestions';
export { runPreview } from './runPreview';
export { findTrigger } from './trigger';

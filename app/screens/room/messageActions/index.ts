export { useMessageActions } from './useMessageActions';
export { useMessageErrorActions } from './useMessageErrorActions';

export {
  type AppView,
  type FormData,
  formEvent,
  generateTriggerId,
  handlePayloadUserInteraction,
  type InteractionAnswer,
  MODAL_ACTIONS,
} from './answers';
export {
  type BlockAction,
  CONTAINER_TYPES,
  triggerBlockAction,
  triggerCancel,
  triggerSubmitView,
  type ViewState,
} from './interactions';

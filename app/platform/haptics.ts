import { ImpactFeedbackStyle, impactAsync, notificationAsync, NotificationFeedbackType } from 'expo-haptics';

// Each does nothing on devices without a motor.
const ignoreRefusal = () => {};

/** A short, light tap in the hand. */
export const tapLightly = () => {
  impactAsync(ImpactFeedbackStyle.Light).catch(ignoreRefusal);
};

/** The system's own signs for something that went wrong, and for something to beware of. */
export const signalError = () => {
  notificationAsync(NotificationFeedbackType.Error).catch(ignoreRefusal);
};
export const signalWarning = () => {
  notificationAsync(NotificationFeedbackType.Warning).catch(ignoreRefusal);
};

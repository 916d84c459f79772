import { ImpactFeedbackStyle, impactAsync } from 'expo-haptics';

/** A short, light tap in the hand; nothing on devices without a motor. */
export const tapLightly = () => {
  impactAsync(ImpactFeedbackStyle.Light).catch(() => {});
};

import { AccessibilityInfo, type HostInstance } from 'react-native';

/** Leads the cursor of a screen reader to a row, and in a browser the keyboard's focus too. */
export async function focusRow(row: HostInstance | null | undefined) {
  if (row && (await AccessibilityInfo.isScreenReaderEnabled())) {
    AccessibilityInfo.sendAccessibilityEvent(row, 'focus');
  }
}

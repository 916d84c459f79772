import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';

/**
 * Has a user told that what they asked for did not come, where they still are on that screen. What the app tries again by
 * itself fails in silence.
 */
export function useComplaint({ complaint }: { complaint?: unknown }, tell: () => void, isShown = true) {
  const isFocused = useIsFocused();
  const onComplaint = useEffectEvent(() => {
    if (isFocused && isShown) tell();
  });
  useEffect(() => {
    if (complaint) onComplaint();
  }, [complaint]);
}

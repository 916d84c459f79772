/*
 * The room's back button, which on iOS also carries the number of unread messages in other rooms
 * as its label. The sum comes from a live query on the subscriptions, and elsewhere the
 * navigation's own props stand unchanged apart from the spoken label and testID.
 */
import { Q } from '@nozbe/watermelondb';
import { HeaderBackButton, type HeaderBackButtonProps } from '@react-navigation/elements';
import { StyleSheet } from 'react-native';

import { useQuery } from '@/database';
import i18n from '@/i18n';
import { device } from '@/platform/device';
import { sayUnread } from '@/screens/shared/sayUnread';
import { getContext } from '@/sync/context';

/**
 * A count going from 3 to 4 leaves the same rows in the result, so the column must be watched for
 * the sum to follow.
 */
const COLUMNS = ['unread'];
const MOST = 99;

/** How much is unread in the user's other rooms. Only iOS has a place for it. */
function useUnreadElsewhere(rid: string | undefined) {
  // Without a context there is no query, so rows falls back to an empty list and the sum to 0.
  const context = device.isIOS ? getContext() : undefined;
  const { rows = [] } = useQuery(
    context?.database
      .get('subscriptions')
      .query(
        Q.where('archived', false),
        Q.where('open', true),
        Q.where('id', Q.notEq(rid ?? '')),
        Q.where('unread', Q.gt(0)),
      ),
    { columns: COLUMNS },
  );
  return rows.reduce((sum, { unread }) => sum + unread, 0);
}

type Props = HeaderBackButtonProps & { rid?: string };

export function RoomBackButton({ rid, ...props }: Props) {
  const unread = useUnreadElsewhere(rid);
  // 99 is still shown as it is, while 100 becomes '+99' in the smaller style. The spoken label
  // gets the full sum.
  const isOver = unread > MOST;
  const label = isOver ? `+${MOST}` : unread > 0 ? String(unread) : ' ';
  return (
    <HeaderBackButton
      {...props}
      {...(device.isIOS && {
        displayMode: 'default',
        label,
        truncatedLabel: label,
        labelStyle: isOver ? styles.wide : styles.narrow,
      })}
      accessibilityLabel={[i18n.t('Back'), sayUnread(unread)].filter(Boolean).join(', ')}
      testID="header-back"
    />
  );
}

const styles = StyleSheet.create({
  wide: { fontSize: 14, marginStart: -6 },
  narrow: { fontSize: 17, marginStart: -2 },
});

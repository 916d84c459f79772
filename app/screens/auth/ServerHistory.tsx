/*
 * Lists earlier servers, each with its address and username, and passes the whole record to the
 * caller when one is chosen or deleted. It keeps no state: a deleted row goes only when the caller
 * hands in other records. ServerUrlInput shows it under its field while that is in use, and only
 * with at least one record.
 */
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { ServerHistoryRecord } from '@/database';
import i18n from '@/i18n';
import { plainAddress } from '@/lib/nameServer';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Act = (record: ServerHistoryRecord) => void;
type Props = { records: ServerHistoryRecord[]; onPress: Act; onDelete: Act };

/** Servers that the user was logged in to before. */
export function ServerHistory({ records, onPress, onDelete }: Props) {
  // Separators go between rows: index 0 is falsy and gets none, so three records have two.
  const { backgroundColor, separatorColor } = useColors();
  return (
    <View style={[styles.list, { backgroundColor, borderColor: separatorColor }]}>
      {records.map((record, index) => (
        <Fragment key={record.id}>
          {index ? <List.Separator /> : null}
          <Row record={record} onPress={onPress} onDelete={onDelete} />
        </Fragment>
      ))}
    </View>
  );
}

/**
 * The two controls lie side by side, not one in the other, so a press on delete can't also choose
 * the server. The address is shown through plainAddress, while the label and test IDs keep the
 * full url.
 */
function Row({ record, onPress, onDelete }: { record: ServerHistoryRecord; onPress: Act; onDelete: Act }) {
  const colors = useColors();
  return (
    <View style={styles.row}>
      <Touchable onPress={() => onPress(record)} style={styles.text} testID={`server-history-${record.url}`}>
        <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.url, { color: colors.bodyText }]}>
          {plainAddress(record.url)}
        </Text>
        <Text numberOfLines={1} style={[sharedStyles.textRegular, { color: colors.auxiliaryText }]}>
          {record.username}
        </Text>
      </Touchable>
      <Touchable
        accessibilityLabel={`${i18n.t('Remove')} ${record.url}`}
        onPress={() => onDelete(record)}
        style={styles.delete}
        testID={`server-history-delete-${record.url}`}
      >
        <CustomIcon name="delete" size={24} color={colors.auxiliaryText} />
      </Touchable>
    </View>
  );
}

/**
 * Both controls fill the row's height of 56. The negative offset draws their focus outline 2
 * inside their edges, since outside it would run over the neighbouring rows.
 */
const styles = StyleSheet.create({
  // Set off from the form that it covers.
  list: {
    borderWidth: StyleSheet.hairlineWidth,
    borderTopWidth: 0,
    boxShadow: '0 8px 20px rgba(0,0,0,0.25)',
  },
  row: { height: 56, flexDirection: 'row' },
  text: { flex: 1, paddingStart: 14, justifyContent: 'center', outlineOffset: -2 },
  url: { fontSize: 16 },
  delete: { width: 52, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
});

import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ServerHistoryRecord } from '@/database';
import i18n from '@/i18n';
import { FormTextInput } from '@/ui/FormTextInput';

import { ServerHistory } from './ServerHistory';

type Props = {
  text: string;
  serversHistory: ServerHistoryRecord[];
  onChangeText: (text: string) => void;
  onSubmit: () => void;
  onDelete: (record: ServerHistoryRecord) => void;
  onPressServerHistory: (record: ServerHistoryRecord) => void;
};

/** The field for a server's address, with earlier ones to choose from while it is in use. */
export function ServerUrlInput({
  text,
  serversHistory,
  onChangeText,
  onSubmit,
  onDelete,
  onPressServerHistory,
}: Props) {
  const [isInUse, setIsInUse] = useState(false);
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(leaving.current), []);

  // In a browser the focus goes from the field to the list; it may not vanish under the press that took it there.
  const enter = () => {
    clearTimeout(leaving.current);
    setIsInUse(true);
  };
  const leave = () => {
    leaving.current = setTimeout(() => setIsInUse(false));
  };

  return (
    <View style={styles.container} onFocus={enter} onBlur={leave}>
      <FormTextInput
        label={i18n.t('Enter_workspace_URL')}
        placeholder={i18n.t('Workspace_URL_Example')}
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        returnKeyType="send"
        keyboardType="url"
        textContentType="URL"
        autoComplete="url"
        clearButtonMode="while-editing"
        testID="new-server-view-input"
      />
      {isInUse && serversHistory.length ? (
        <View style={styles.history}>
          <ServerHistory
            records={serversHistory}
            onPress={(record) => {
              setIsInUse(false);
              onPressServerHistory(record);
            }}
            onDelete={onDelete}
          />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  // Above what follows in the form.
  container: { zIndex: 1 },
  history: { position: 'absolute', top: '100%', start: 0, end: 0 },
});

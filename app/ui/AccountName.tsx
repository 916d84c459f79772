import { Platform, StyleSheet, TextInput } from 'react-native';

/** Beside a password, out of sight, tells a browser whose it is: else it takes the nearest text for the account's name. */
export function AccountName({ name = '' }: { name?: string }) {
  if (Platform.OS !== 'web') return null;
  return <TextInput value={name} readOnly autoComplete="username" style={styles.hidden} />;
}

const styles = StyleSheet.create({
  hidden: { display: 'none' },
});

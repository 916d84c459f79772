import { StyleSheet } from 'react-native';

export const formStyles = StyleSheet.create({
  submit: { marginTop: 24 },
});

import { View } from 'react-native';

type Props = { color: string };

/** Marks a thread with unread replies. All border, it shows also where the system sets the colours. */
export const UnreadDot = ({ color }: Props) => (
  <View style={{ width: 8, height: 8, borderRadius: 4, borderWidth: 4, borderColor: color }} />
);

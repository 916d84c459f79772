import { useEffect } from 'react';
import { type ColorValue, View } from 'react-native';

import { getUserPresence } from '@/sync/streams/presence';
import { sharedStyles } from '@/ui/sharedStyles';

import { Status } from './Status';

type Props = {
  /** The user's. */ id: string;
  size: number;
  /** Of what the picture stands on. */ backgroundColor: ColorValue;
};

/** Someone's presence at the corner of their picture; asks for it where it isn't known. */
export function PresenceMark({ id, size, backgroundColor }: Props) {
  useEffect(() => getUserPresence(id), [id]);
  return (
    <View style={[sharedStyles.status, { backgroundColor }]}>
      <Status id={id} size={size} />
    </View>
  );
}

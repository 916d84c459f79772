import { type ColorValue, View } from 'react-native';

import { sharedStyles } from '@/ui/sharedStyles';

import { Status } from './Status';
import { useAskedPresence } from './useAskedPresence';

type Props = {
  /** The user's. */ id: string;
  size: number;
  /** Of what the picture stands on. */ backgroundColor: ColorValue;
};

/** Someone's presence at the corner of their picture; asks for it where it isn't known. */
export function PresenceMark({ id, size, backgroundColor }: Props) {
  useAskedPresence(id);
  return (
    <View style={[sharedStyles.status, { backgroundColor }]}>
      <Status id={id} size={size} />
    </View>
  );
}

import { Touchable, type TouchableProps } from '@/ui/Touchable';

import { useMessageContext } from './MessageContext';

/** What can be pressed inside a message. A long press on it is one on the message. */
export function MessagePartTouchable(props: TouchableProps) {
  const { onLongPress } = useMessageContext();
  return <Touchable onLongPress={onLongPress} {...props} />;
}

import { type Ref, useImperativeHandle, useRef } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

import { useWheelAlong } from './useWheelAlong';

type Props = ScrollViewProps & { ref?: Ref<ScrollView> };

/** Things side by side, moved by a finger and by a mouse wheel. */
export function Strip({ ref, ...props }: Props) {
  const strip = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => strip.current!);
  useWheelAlong(strip);
  return <ScrollView ref={strip} horizontal showsHorizontalScrollIndicator={false} {...props} />;
}

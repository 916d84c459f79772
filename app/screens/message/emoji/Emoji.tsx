import { memo } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';

import { useAppSelector } from '@/store';

import { CustomEmoji } from './CustomEmoji';
import { findEmoji } from './index';

type Props = {
  /** With its colons or without. */
  name: string;
  /** Of a custom emoji's picture. */
  size: number;
  /** Of a character, or of a name that no emoji has. */
  style?: StyleProp<TextStyle>;
};

const withoutColons = (name: string) => name.replace(/^:|:$/g, '');

const useCustomEmoji = (plain: string) =>
  useAppSelector(({ customEmojis }) =>
    Object.hasOwn(customEmojis, plain) ? customEmojis[plain] : undefined,
  );

/** Whether there is anything to see for a name. */
export function useHasEmoji(name = '') {
  const plain = withoutColons(name);
  return Boolean(useCustomEmoji(plain) ?? (plain && findEmoji(plain)));
}

export const Emoji = memo(function Emoji({ name, size, style }: Props) {
  const plain = withoutColons(name);
  const custom = useCustomEmoji(plain);
  if (custom) return <CustomEmoji emoji={custom} size={size} />;
  return <Text style={style}>{findEmoji(plain) ?? `:${plain}:`}</Text>;
});

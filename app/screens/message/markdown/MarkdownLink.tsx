/*
 * Draws a link in a message as underlined text: a press goes to the onLinkPress of the markdown
 * context if there is one and to openLink if not, and a long press copies the address.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';

import { openLink } from '@/navigation/openLink';
import { copyText } from '@/screens/shared/copyText';
import { useTheme } from '@/theme';
import { useTextPress } from '@/ui/useTextPress';

import { useBubbleColors } from '../bubbleColors';
import { useMarkdown } from './MarkdownContext';

export function MarkdownLink({ href, children }: { href: string; children: ReactNode }) {
  const { theme } = useTheme();
  const { actionTintColor } = useBubbleColors();
  const { onLinkPress } = useMarkdown();
  const open = () => (onLinkPress ? onLinkPress(href) : void openLink(href, theme));
  // An empty href leaves the text without a press, yet the long press stays and hands the empty
  // string to copyText.
  const presses = useTextPress({
    onPress: href ? open : undefined,
    onLongPress: () => void copyText(href),
  });
  return (
    <Text
      accessibilityRole="link"
      {...presses}
      style={[styles.link, { textDecorationColor: actionTintColor }]}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ link: { textDecorationLine: 'underline', cursor: 'pointer' } });

import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Attachment } from '@/database';
import { id as readId, list, record } from '@/lib/shapes';
import { useColors } from '@/theme';

import { BlockList } from './BlockList';
import { KitContext, type KitEvent } from './KitContext';
import { readBlocks } from './readBlocks';

const readApps = list(record<{ appId: string }>({ appId: readId }, ['appId']));

export type MessageBlockAction = Omit<KitEvent, 'appId'> & { appId: string; mid: string };

type Props = {
  blocks?: unknown[] | null;
  /** The message's. */
  id: string;
  /** Absent where the blocks can only be looked at. */
  blockAction?: (action: MessageBlockAction) => Promise<unknown>;
  showAttachment?: (attachment: Attachment) => void;
};

/** What an app put into a message in place of a text. */
export const MessageBlocks = memo(function MessageBlocks({ blocks, id, blockAction, showAttachment }: Props) {
  const { bubble, borderColor } = useColors();
  const read = useMemo(() => readBlocks(blocks, 'message'), [blocks]);
  const kit = useMemo(() => {
    // One app writes a message. The first block that can be read names it.
    const appId = readApps(blocks)?.[0]?.appId ?? '';
    return {
      act: async (event: KitEvent) => blockAction?.({ ...event, appId, mid: id }),
      showAttachment,
    };
  }, [blocks, id, blockAction, showAttachment]);

  if (read.length === 0) return null;
  return (
    <KitContext value={kit}>
      <View style={[styles.card, { backgroundColor: bubble, borderColor }]} testID="message-blocks">
        <BlockList blocks={read} />
      </View>
    </KitContext>
  );
});

const styles = StyleSheet.create({
  card: {
    width: 320,
    maxWidth: '100%',
    gap: 12,
    padding: 12,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 6,
  },
});

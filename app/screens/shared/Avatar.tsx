import { memo, type ReactNode, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { shallowEqual } from 'react-redux';

import { type RootState, useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import { Touchable } from '@/ui/Touchable';

import { Emoji, useHasEmoji } from '../message/emoji/Emoji';
import { AvatarPicture } from './AvatarPicture';
import { type AvatarOwner, useAvatarTag } from './avatarTags';
import { avatarURL } from './avatarURL';

/** A character is wider than its font size says. */
const EMOJI_PART = 0.75;

type Props = {
  /** A user's name in direct messages, else a room's. */
  text?: string;
  /** The room's type; "d" stands for a person too. */
  type?: string;
  rid?: string;
  size?: number;
  borderRadius?: number;
  style?: StyleProp<ViewStyle>;
  /** A picture of its own: a path on the server or a full address. */
  avatar?: string;
  /** The short name of one that stands in the picture's place, if there is such an emoji. */
  emoji?: string;
  /** Takes `avatar` as the address it is. */
  isStatic?: boolean;
  /** For callers that know the picture's version; else it is looked up. */
  avatarETag?: string | null;
  onPress?: () => void;
  /** Says whom or what a press leads to. */
  label?: string;
  /** Drawn over the picture. */
  children?: ReactNode;
};

/** The picture that stands for a person or a room. */
export const Avatar = memo(function Avatar({
  text = '',
  type = 'd',
  rid,
  size = 25,
  borderRadius = 4,
  style,
  avatar,
  emoji,
  isStatic,
  avatarETag,
  onPress,
  label = text,
  children,
}: Props) {
  const { titleText } = useColors();
  const box = { width: size, height: size, borderRadius };
  const source = usePicture({ text, type, rid, size, avatar, isStatic, avatarETag });
  const hasEmoji = useHasEmoji(emoji);
  if (!source && !hasEmoji) return null;

  const picture =
    emoji && hasEmoji ? (
      <View style={[styles.emoji, box]}>
        <Emoji
          name={emoji}
          size={size}
          style={{ fontSize: size * EMOJI_PART, lineHeight: size, color: titleText }}
        />
      </View>
    ) : (
      source && (
        <AvatarPicture source={source} isPerson={type === 'd'} size={size} borderRadius={borderRadius} />
      )
    );
  return (
    <View style={[box, style]}>
      {onPress ? (
        <Touchable onPress={onPress} accessibilityLabel={label}>
          {picture}
        </Touchable>
      ) : (
        picture
      )}
      {children}
    </View>
  );
});

type Shown = Pick<Props, 'text' | 'type' | 'rid' | 'size' | 'avatar' | 'isStatic' | 'avatarETag'>;

/** The server that pictures come from, as the store knows it. */
const selectOrigin = (state: RootState) => {
  const { share, server, settings } = state;
  const { id, token } = getUserSelector(state);
  return {
    server: share.server.server || server.server,
    serverVersion: share.server.server ? share.server.version : server.version,
    id,
    token,
    blockUnauthenticatedAccess: Boolean(
      share.settings.Accounts_AvatarBlockUnauthenticatedAccess ??
      settings.Accounts_AvatarBlockUnauthenticatedAccess ??
      true,
    ),
  };
};

function findOwner({ text, type, rid, avatar, avatarETag }: Shown): AvatarOwner | undefined {
  if (avatar || avatarETag !== undefined) return undefined;
  if (type === 'd') return text ? { table: 'users', key: text } : undefined;
  return rid ? { table: 'subscriptions', key: rid } : undefined;
}

/** What to load. Nothing when nobody is named, and no address yet while the picture's version is being read. */
function usePicture(shown: Shown): { uri?: string; headers?: Record<string, string> } | undefined {
  const { text, type, rid, size, avatar, isStatic, avatarETag } = shown;
  const { server, serverVersion, id, token, blockUnauthenticatedAccess } = useAppSelector(
    selectOrigin,
    shallowEqual,
  );
  const owner = findOwner(shown);
  const storedTag = useAvatarTag(server, owner);
  const isNamed = Boolean(server && (text || avatar || rid));
  const isReady = isNamed && (!owner || storedTag !== undefined);

  return useMemo(() => {
    if (!isNamed) return undefined;
    if (!isReady) return {};
    const uri =
      isStatic && avatar
        ? avatar
        : avatarURL({
            server,
            serverVersion,
            text,
            type,
            rid,
            avatar,
            size,
            avatarETag: avatarETag ?? storedTag,
            user: { id, token },
            blockUnauthenticatedAccess,
          });
    const headers = getContext()?.client.headersFor(uri);
    // In a browser, headers would make the picture a request of ours in place of the page's own, cached one.
    return headers && Object.keys(headers).length > 0 ? { uri, headers } : { uri };
  }, [
    isNamed,
    isReady,
    server,
    serverVersion,
    id,
    token,
    blockUnauthenticatedAccess,
    text,
    type,
    rid,
    size,
    avatar,
    isStatic,
    avatarETag,
    storedTag,
  ]);
}

const styles = StyleSheet.create({ emoji: { alignItems: 'center', justifyContent: 'center' } });

import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { SubscriptionRecord, useRecord } from '@/database';
import i18n from '@/i18n';
import { capitalize, formatDate } from '@/lib/dates';
import { getRoomAvatar, getRoomTitle, type RoomType } from '@/lib/rooms';
import { useToday } from '@/lib/useToday';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { RowBoundary } from '@/ui/RowBoundary';
import { sharedStyles } from '@/ui/sharedStyles';

import { Avatar } from '../../shared/Avatar';
import { sayUnread } from '../../shared/sayUnread';
import { countUnread } from '../../shared/unreadColors';
import { UnreadCountBadge } from '../../shared/UnreadCountBadge';
import { usePerson } from '../../shared/usePerson';
import { ROW_HEIGHT } from './constants';
import { lastMessageText } from './lastMessageText';
import type { RoomActions } from './RoomAction';
import { RoomGlyph } from './RoomGlyph';
import type { RoomItem } from './RoomItem';
import { SwipeableRow } from './SwipeableRow';

type Props<Item extends RoomItem> = {
  item: Item;
  onPress: (item: Item) => void;
  onLongPress?: (item: Item) => void;
  /** With a second line for the last message, and its date. */
  showLastMessage?: boolean;
  avatarSize?: number;
  /** What can be done with a stored room, as it is now. Of one that was only found, no more than the name is sure. */
  offer?: (room: SubscriptionRecord) => RoomActions;
  /** Members of the team join it by themselves. */
  autoJoin?: boolean;
  /** The room is the one open beside the list. */
  isFocused?: boolean;
};

/**
 * One room of a list. A stored room is watched by its row alone, so that a change of it draws one row; for that the
 * functions given have to stay the same from one drawing of the list to the next.
 */
export const RoomsListItem = memo(function RoomsListItem(props: Props<RoomItem>) {
  const { item } = props;
  return item instanceof SubscriptionRecord ? <StoredRoom {...props} item={item} /> : <AnyRoom {...props} />;
}) as <Item extends RoomItem>(props: Props<Item>) => React.JSX.Element;

function StoredRoom(props: Props<RoomItem> & { item: SubscriptionRecord }) {
  useRecord(props.item);
  return <AnyRoom {...props} />;
}

const AnyRoom = (props: Props<RoomItem>) => (
  <RowBoundary>
    <RoomRow {...props} />
  </RowBoundary>
);

function RoomRow({
  item,
  onPress,
  onLongPress,
  showLastMessage = false,
  avatarSize = 48,
  offer,
  autoJoin = false,
  isFocused = false,
}: Props<RoomItem>) {
  useToday();
  const colors = useColors();
  const username = useAppSelector((state) => getUserSelector(state).username);
  const userId = useAppSelector((state) => getUserSelector(state).id);
  const name = useAppSelector((state) => getRoomTitle(item, state.settings, username));

  // A room without any activity is stored with the date 0.
  const date = Number(item.roomUpdatedAt) > 0 ? formatDate(Number(item.roomUpdatedAt)) : undefined;
  const hasNews = Boolean(item.alert || item.tunread?.length) && !item.hideUnreadStatus;
  const type = item.t as RoomType;
  const { lastMessage } = item;
  // In a conversation between two nobody has to be named.
  const author = usePerson(type === 'd' ? undefined : lastMessage?.u) ?? lastMessage?.u;

  const title = (
    <>
      <RoomGlyph room={item} />
      <Text
        numberOfLines={1}
        style={[
          hasNews ? sharedStyles.textSemibold : sharedStyles.textMedium,
          styles.title,
          { color: colors.titleText },
        ]}
      >
        {name}
      </Text>
      {autoJoin && <Tag text={i18n.t('Auto-join')} testID={showLastMessage ? 'auto-join-tag' : undefined} />}
    </>
  );
  const badge = (
    <UnreadCountBadge
      unread={item.unread}
      userMentions={item.userMentions}
      groupMentions={item.groupMentions}
      tunread={item.tunread}
      tunreadUser={item.tunreadUser}
      tunreadGroup={item.tunreadGroup}
    />
  );

  return (
    <SwipeableRow
      // A list may give the row to another room.
      key={item.rid}
      actions={item instanceof SubscriptionRecord ? offer?.(item) : undefined}
      onPress={() => onPress(item)}
      onLongPress={onLongPress && (() => onLongPress(item))}
      isFocused={isFocused}
      accessibilityLabel={describe(item, name, date, hasNews)}
      testID={`rooms-list-view-item-${name}`}
    >
      <View style={styles.row}>
        <Avatar
          text={item.search && type === 'd' ? item.username : getRoomAvatar(item)}
          type={type}
          rid={item.rid}
          // A conversation's own tag is not that of the person in it.
          avatarETag={type === 'd' ? undefined : item.avatarETag}
          size={avatarSize}
          style={styles.avatar}
        />
        <View style={[styles.content, { borderColor: colors.separatorColor }]}>
          {showLastMessage ? (
            <>
              <View style={styles.line}>
                {title}
                {date && (
                  <Text
                    numberOfLines={1}
                    // Large text is for the name first.
                    maxFontSizeMultiplier={1.3}
                    style={[
                      hasNews ? sharedStyles.textSemibold : sharedStyles.textRegular,
                      styles.date,
                      { color: hasNews ? colors.tintColor : colors.auxiliaryText },
                    ]}
                  >
                    {`${item.f ? '置顶 ' : ''}${capitalize(date)}`}
                  </Text>
                )}
              </View>
              <View style={styles.gap} />
              <View style={[styles.line, styles.lastLine]}>
                <Text
                  numberOfLines={2}
                  style={[
                    sharedStyles.textRegular,
                    styles.preview,
                    { color: hasNews ? colors.bodyText : colors.auxiliaryText },
                  ]}
                >
                  {lastMessageText(lastMessage && { ...lastMessage, u: author }, { type, userId })}
                </Text>
                {badge}
              </View>
            </>
          ) : (
            <View style={styles.line}>
              {title}
              {badge}
            </View>
          )}
        </View>
      </View>
    </SwipeableRow>
  );
}

function Tag({ text, testID }: { text: string; testID?: string }) {
  const { borderColor, infoText } = useColors();
  return (
    <View style={[styles.tag, { backgroundColor: borderColor }]} testID={testID}>
      <Text numberOfLines={1} style={[sharedStyles.textSemibold, styles.tagText, { color: infoText }]}>
        {text}
      </Text>
    </View>
  );
}

/** What a screen reader says for the whole row. */
function describe(room: RoomItem, name: string, date: string | undefined, hasNews: boolean): string {
  const parts = [name];
  const news = sayUnread(countUnread(room)) ?? (hasNews && i18n.t('Unread'));
  if (news) parts.push(news);
  if ((room.userMentions ?? 0) > 0 || room.tunreadUser?.length) parts.push(i18n.t('you_were_mentioned'));
  if (date) parts.push(`${i18n.t('last_message')} ${date}`);
  return parts.join(', ');
}

const styles = StyleSheet.create({
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingStart: 15 },
  avatar: { marginEnd: 12 },
  content: {
    flex: 1,
    alignSelf: 'stretch',
    justifyContent: 'center',
    paddingEnd: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  line: { flexDirection: 'row', alignItems: 'center' },
  // As high as a counter, so that all titles stand alike.
  lastLine: { minHeight: 21 },
  /** Gives way where the preview needs two lines. */
  gap: { height: 2, flexShrink: 1 },
  // The padding shows what hangs below the line, as in "g".
  title: { flex: 1, fontSize: 17, lineHeight: 20, paddingBottom: 3, marginBottom: -3 },
  date: { fontSize: 13, marginStart: 8 },
  // In a browser an unbroken word would push the counter out, and any padding show the top of a third line.
  preview: { flex: 1, minWidth: 0, fontSize: 14, lineHeight: 17 },
  tag: { borderRadius: 4, marginStart: 6, paddingHorizontal: 4 },
  tagText: { fontSize: 13 },
});

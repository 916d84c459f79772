import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import { RoomGlyph } from '@/screens/rooms-list/RoomsListItem/RoomGlyph';
import { DirectoryItem } from '@/screens/shared/DirectoryItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import * as List from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { RowBoundary } from '@/ui/RowBoundary';

import { type Contact, type ContactKind, loadContacts, recallContacts } from './loadContacts';

type Props = {
  kind: ContactKind;
  isShown: boolean;
  /** Answers whether the contact was as listed; if not, the list is loaded again. */
  onPress: (contact: Contact) => Promise<boolean>;
  /** The rooms ticked, while the user chooses. */
  chosen?: { rid: string }[];
};

const openDirectory = () => NavigationService.navigate('DirectoryView');

/** The user's rooms of one kind, and the way to those that are not listed. */
export function ContactList({ kind, isShown, onPress, chosen }: Props) {
  const { actionTintColor } = useColors();
  const { answer, failure, retry } = useAnswer(
    kind,
    (context) => loadContacts(context, kind),
    (context) => recallContacts(context, kind),
  );
  // The user may have been given a first group since.
  const lookAgain = useEffectEvent(() => {
    if (failure || answer?.contacts.length === 0) retry();
  });
  useEffect(() => {
    if (isShown) lookAgain();
  }, [isShown]);
  const open = async (contact: Contact) => {
    if (!(await onPress(contact))) retry();
  };
  // While the user chooses, the list stays as it was: whoever left it would be written to out of sight.
  const [held, setHeld] = useState<typeof answer>();
  if (chosen ? !held && answer : held) setHeld(chosen && answer);
  const shown = held ?? answer;
  if (!shown) return <FirstLoad failure={failure} onRetry={retry} />;

  const { contacts, isPartial } = shown;
  if (!contacts.length) {
    return (
      <Notice
        icon={kind === 'users' ? 'user' : 'teams'}
        title={i18n.t(kind === 'users' ? 'No_contacts' : 'No_groups')}
        action={i18n.t('Search')}
        onPress={openDirectory}
      />
    );
  }
  return (
    <ScrollView style={styles.list}>
      {contacts.map((contact) => {
        const { rid, room, title, avatar, description, rightLabel, testID } = contact;
        return (
          <RowBoundary key={rid}>
            <DirectoryItem
              title={title}
              description={description}
              avatar={avatar}
              type={room.t}
              rid={rid}
              rightLabel={rightLabel}
              glyph={<RoomGlyph room={{ ...room, rid }} />}
              isSelected={chosen?.some((one) => one.rid === rid)}
              onPress={() => void open(contact)}
              testID={testID}
            />
            <List.Separator />
          </RowBoundary>
        );
      })}
      {isPartial ? (
        <Button
          title={i18n.t('Search_directory')}
          type="secondary"
          color={actionTintColor}
          onPress={openDirectory}
          style={styles.more}
        />
      ) : null}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, more: { margin: 16, alignSelf: 'center' } });

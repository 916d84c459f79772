/*
 * Shows an invite link for a room, says how long it is good for, and shares it. Opening the screen
 * requests the link and leaving it clears the store's copy, so no link of another room is left to
 * show. The link itself comes back through the store, and until then the field and the line of
 * terms stay empty. Sharing falls back to copying.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { shareSheet } from '@/platform/shareSheet';
import { copyText } from '@/screens/shared/copyText';
import { useAppDispatch, useAppSelector } from '@/store';
import { inviteLinksClear, inviteLinksCreate } from '@/store/actions/inviteLinks';
import type { Invite } from '@/store/types';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import { sharedStyles } from '@/ui/sharedStyles';

/** Until when and how often a link can be used. */
function describeTerms({ url, expires, maxUses = 0, uses = 0 }: Partial<Invite>, format?: string) {
  // Without a link there are no terms; otherwise an empty invite would be described as one that
  // never expires.
  if (!url) return undefined;
  // Stays falsy when the link has no expiry date. The format is the server's setting, or moment's
  // long form if that is unset or empty.
  const date = expires && formatMessageTime(new Date(expires), format || 'LLL');
  // False when the number of uses isn't limited. With a limit of 10 and 3 uses so far, the text is
  // made with 7.
  const usesLeft = maxUses > 0 && i18n.t('N_uses', { n: maxUses - uses });
  // The texts are whole sentences for each combination, because languages order the parts
  // differently.
  if (date && usesLeft) {
    return i18n.t('Your_invite_link_will_expire_on__date__or_after__usesLeft__uses', { date, usesLeft });
  }
  if (date) return i18n.t('Your_invite_link_will_expire_on__date__', { date });
  if (usesLeft) return i18n.t('Your_invite_link_will_expire_after__usesLeft__uses', { usesLeft });
  // Reached only with neither a date nor a limit of uses.
  return i18n.t('Your_invite_link_will_never_expire');
}

/** A link through which others join a room. */
export function InviteUsersView({ route }: ScreenProps<'InviteUsersView'>) {
  const { rid } = route.params;
  const { bodyText, separatorColor } = useColors();
  const dispatch = useAppDispatch();
  // An empty object stands in for a missing invite, so its fields can be read as undefined.
  const invite = useAppSelector((state) => state.inviteLinks.invite) ?? {};
  const format = useAppSelector((state) => state.settings.Message_TimeAndDateFormat);
  const { url } = invite;

  // On a change of room the cleanup runs before the new request, so the old link is cleared first.
  useEffect(() => {
    dispatch(inviteLinksCreate(rid));
    return () => void dispatch(inviteLinksClear());
  }, [dispatch, rid]);

  // A press without a link doubles as a retry and shares nothing itself; the user presses again
  // once the link is there. With a link, it is copied when the share sheet reports that it didn't
  // share.
  const share = async () => {
    logEvent(events.IU_SHARE);
    // Without a link the last request failed, or is slow.
    if (!url) dispatch(inviteLinksCreate(rid));
    else if (!(await shareSheet.share(url))) await copyText(url);
  };

  // The room id goes along because the other screen requests the new link itself.
  const edit = () => {
    logEvent(events.IU_GO_IU_EDIT);
    NavigationService.navigate('InviteUsersEditView', { rid });
  };

  return (
    <FormScreenContainer testID="invite-users-view" showsVerticalScrollIndicator={false}>
      <FormTextInput
        label={i18n.t('Invite_Link')}
        value={url ?? ''}
        readOnly
        testID="invite-users-view-link"
      />
      <Text style={[sharedStyles.textRegular, styles.terms, { color: bodyText }]}>
        {describeTerms(invite, format as string | undefined)}
      </Text>
      <View style={[sharedStyles.separator, styles.divider, { backgroundColor: separatorColor }]} />
      <Button title={i18n.t('Share_Link')} onPress={share} testID="invite-users-view-share" />
      <Button title={i18n.t('Edit_Invite')} type="secondary" onPress={edit} testID="invite-users-view-edit" />
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  // Keeps its line free until the link is there.
  terms: { fontSize: 14, lineHeight: 20, minHeight: 20, marginTop: 12 },
  divider: { marginVertical: 20 },
});

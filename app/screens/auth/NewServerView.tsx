/*
 * Turns an address into a connection request to the store, from four sources: typed text, a row of
 * the history, the open workspace, or a NewServer event. For typed and picked addresses the chosen
 * certificate is saved under the completed address and basicAuth runs before the request goes out.
 * The store's connecting flag comes back to block a second try and to show progress on a button.
 * While servers are being added or an earlier one is known, the screen also offers a way back to
 * that server.
 */
import { Q } from '@nozbe/watermelondb';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { Keyboard, StyleSheet, Text, View } from 'react-native';

import { DatabaseManager, holdsText, saveBatch, type ServerHistoryRecord, useQuery } from '@/database';
import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { events, logError, logEvent } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CERTIFICATE_KEY } from '@/lib/storageKeys';
import type { ScreenProps } from '@/navigation/types';
import { OPEN_WORKSPACE } from '@/platform/buildSettings';
import { clientCertificate } from '@/platform/clientCertificate';
import { system } from '@/platform/system';
import { useAppDispatch, useAppSelector } from '@/store';
import { appStart, ROOT_LOADING } from '@/store/actions/app';
import { inviteLinksClear } from '@/store/actions/inviteLinks';
import { selectServerRequest, serverRequest } from '@/store/actions/server';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import * as HeaderButton from '@/ui/HeaderButton';
import { OrDivider } from '@/ui/OrDivider';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { basicAuth, completeUrl } from './serverAddress';
import { ServerUrlInput } from './ServerUrlInput';

const HISTORY_LENGTH = 3;

/** The servers last logged in to, of those whose address contains the text. */
const findHistory = (text: string) =>
  DatabaseManager.servers
    .get('servers_history')
    .query(
      Q.where('username', Q.notEq(null)),
      ...(text ? [holdsText(['url'], text)] : []),
      Q.sortBy('updated_at', Q.desc),
      Q.take(HISTORY_LENGTH),
    );

/**
 * Destroys the row outright instead of marking it as deleted, so no trace of it stays in the
 * table. A failed write is logged and the row remains in the list.
 */
const forget = (record: ServerHistoryRecord) =>
  saveBatch(DatabaseManager.servers, () => [record.prepareDestroyPermanently()]).catch(logError);

/** Connects to a server whose address the user types or picks. */
export function NewServerView({ navigation }: ScreenProps<'NewServerView'>) {
  const colors = useColors();
  const dispatch = useAppDispatch();
  const { connecting, adding, previousServer } = useAppSelector((state) => state.server);
  const invitedTo = useAppSelector((state) => state.inviteLinks.server);
  const [text, setText] = useState('');
  // Kept apart from the text in the field: typing sets both, while picking a row or receiving an
  // event sets the text alone, so the list below doesn't narrow to the chosen address.
  const [search, setSearch] = useState('');
  // The store knows just that a connection is under way; this tells which of the two buttons shows
  // it.
  const [connectingOpen, setConnectingOpen] = useState(false);
  // Held here until connecting, since the key it is stored under needs the completed address. Null
  // means none is chosen.
  const [certificate, setCertificate] = useState<string | null>(null);
  const { rows: serversHistory = [] } = useQuery(findHistory(search), { subject: 'history' });

  // Drops the pending invitation even where there is no earlier server to return to; in that case
  // nothing else happens and the screen stays.
  const close = useCallback(() => {
    dispatch(inviteLinksClear(invitedTo));
    if (!previousServer) return;
    // Where nobody is logged in there, the way begins anew at the welcome.
    dispatch(appStart({ root: ROOT_LOADING }));
    // Comes after the switch to the loading root, so that this screen is already on its way out
    // when the server changes.
    dispatch(selectServerRequest(previousServer));
  }, [dispatch, invitedTo, previousServer]);

  // Runs again when close changes, because the header keeps the function it was given and would
  // otherwise go on using an old previousServer. Setting undefined takes the button away once
  // adding ends.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: adding
        ? () => <HeaderButton.CloseModal onPress={close} testID="new-server-view-close" />
        : undefined,
    });
  }, [navigation, adding, close]);

  useFocusEffect(
    useCallback(() => {
      // With no earlier server the system's own back handling stays in force.
      if (!previousServer) return;
      const subscription = system.onBackPress(() => {
        close();
        // Tells the system that the press is dealt with; otherwise its default would follow on top
        // of close.
        return true;
      });
      // Runs when the screen loses focus as well as when it goes, so a screen opened above this
      // one gets its own back presses.
      return () => subscription.remove();
    }, [close, previousServer]),
  );

  // Takes an address sent from elsewhere in the app and requests it at once, with no press of the
  // button. An empty address is ignored and leaves the field as it is.
  useEffect(() => {
    const connect = ({ server }: { server: string }) => {
      if (!server) return;
      setText(server);
      setConnectingOpen(false);
      dispatch(serverRequest(completeUrl(server)));
    };
    AppEventEmitter.on('NewServer', connect);
    // Needs the very function that was registered, which is why connect is defined inside the
    // effect.
    return () => AppEventEmitter.off('NewServer', connect);
  }, [dispatch]);

  const connect = async (typed: string, username?: string | null) => {
    logEvent(events.NS_CONNECT_TO_WORKSPACE);
    setConnectingOpen(false);
    // The keyboard's submit key reaches this too, and it isn't held back by the button's disabled
    // state.
    if (!typed || connecting) return;
    Keyboard.dismiss();
    // Completed once and used for the certificate's key, basicAuth and the request, so that all
    // three speak of the same address.
    const server = completeUrl(typed);
    try {
      // Written even when null, so that a certificate chosen for this address on an earlier try
      // doesn't stay bound to it. Awaited because the request below must find it in place.
      await PreferenceStore.setStringAsync(`${CERTIFICATE_KEY}-${server}`, certificate);
      await basicAuth(server, typed);
    } catch (error) {
      // Without them the server itself will say what it misses.
      logError(error);
    }
    // Stands outside the try, so a failure in either step above still leads to a request. The
    // username comes with a picked history row and is undefined for a typed address.
    dispatch(serverRequest(server, username));
  };

  // Leaves the text field alone and needs no completed address, as the workspace comes from the
  // build settings.
  const connectOpen = () => {
    logEvent(events.NS_JOIN_OPEN_WORKSPACE);
    setConnectingOpen(true);
    dispatch(serverRequest(OPEN_WORKSPACE));
  };

  return (
    <FormScreenContainer testID="new-server-view" keyboardShouldPersistTaps="handled">
      <FormContainerInner>
        <Text
          accessibilityRole="header"
          style={[sharedStyles.textBold, styles.title, { color: colors.titleText }]}
        >
          {i18n.t('Join_your_workspace')}
        </Text>
        <ServerUrlInput
          text={text}
          serversHistory={serversHistory}
          onChangeText={(typed) => {
            setText(typed);
            setSearch(typed);
          }}
          onSubmit={() => connect(text)}
          onDelete={forget}
          onPressServerHistory={({ url, username }) => {
            // Just shows the choice. The address goes to connect as an argument, since text still
            // holds the old value until the next render.
            setText(url);
            void connect(url, username);
          }}
        />
        <Button
          title={i18n.t('Connect')}
          onPress={() => connect(text)}
          disabled={!text || connecting}
          loading={connecting && !connectingOpen}
          style={styles.connect}
          testID="new-server-view-button"
        />
        <OrDivider />
        <Text style={[sharedStyles.textRegular, styles.description, { color: colors.auxiliaryText }]}>
          {i18n.t('Onboarding_join_open_description')}
        </Text>
        <Button
          title={i18n.t('Join_our_open_workspace')}
          type="secondary"
          backgroundColor={colors.chatComponentBackground}
          onPress={connectOpen}
          disabled={connecting}
          loading={connecting && connectingOpen}
          testID="new-server-view-open"
        />
        {clientCertificate.isAvailable ? (
          <CertificatePicker certificate={certificate} onChange={setCertificate} />
        ) : null}
      </FormContainerInner>
    </FormScreenContainer>
  );
}

type CertificateProps = { certificate: string | null; onChange: (certificate: string | null) => void };

/**
 * One touchable does two jobs: without a certificate it opens the picker, with one it shows the
 * certificate's string and asks before removing it. The state belongs to the screen above, and
 * nothing is written to storage here.
 */
function CertificatePicker({ certificate, onChange }: CertificateProps) {
  const { auxiliaryText, tintColor } = useColors();

  const remove = () =>
    showConfirmationAlert({
      message: i18n.t('You_will_unset_a_certificate_for_this_server'),
      confirmationText: i18n.t('Remove'),
      // Runs on confirmation; until then the chosen certificate stays.
      onPress: () => onChange(null),
    });
  // Leaving the picker keeps what was chosen.
  const choose = () => clientCertificate.pickCertificate().then(onChange, () => {});

  return (
    <View style={styles.certificate}>
      <Text style={[sharedStyles.textRegular, { color: auxiliaryText }]}>
        {i18n.t(certificate ? 'Your_certificate' : 'Do_you_have_a_certificate')}
      </Text>
      <Touchable
        onPress={certificate ? remove : choose}
        style={styles.choice}
        testID="new-server-choose-certificate"
      >
        <Text style={[sharedStyles.textSemibold, { color: tintColor }]}>
          {certificate ?? i18n.t('Apply_Your_Certificate')}
        </Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  title: { fontSize: 22, lineHeight: 30, marginTop: 12, marginBottom: 8 },
  connect: { marginTop: 24 },
  description: { fontSize: 14, lineHeight: 21, marginBottom: 16 },
  certificate: { alignItems: 'center', marginTop: 20, marginBottom: 32 },
  choice: { minHeight: 44, paddingHorizontal: 12, justifyContent: 'center' },
});

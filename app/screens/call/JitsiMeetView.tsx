import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { encodePart } from '@/lib/encodePart';
import type { ScreenProps } from '@/navigation/types';
import { conference } from '@/platform/conference';
import { soundSession } from '@/platform/soundSession';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { Touchable } from '@/ui/Touchable';

import { useCall } from './useCall';

const avatarAddress = (server: string, username = '') =>
  `${server}/avatar/${encodePart(username)}?format=png&width=100&height=100`;

const callTitle = (onlyAudio: boolean) => i18n.t(onlyAudio ? 'Voice_call' : 'Video_call');

/** The user's place in a room's video or voice call. */
export function JitsiMeetView({ navigation, route }: ScreenProps<'JitsiMeetView'>) {
  const { url, onlyAudio = false, rid } = route.params;
  const { previewBackground, previewTintColor } = useColors();
  const { name, username } = useAppSelector(getUserSelector);
  const server = useAppSelector((state) => state.server.server);
  const { state, onJoined, stop } = useCall(rid, useIsFocused());

  useEffect(() => {
    voicePlayer.stop();
    return soundSession.hold();
  }, []);

  const call = useMemo(
    () => ({
      url,
      onlyAudio,
      title: callTitle(onlyAudio),
      user: { displayName: name, avatar: avatarAddress(server, username) },
    }),
    [url, onlyAudio, name, server, username],
  );
  const leave = () => navigation.pop();
  const onTerminated = () => {
    stop();
    leave();
  };

  const onMissing = () => {
    leave();
    showErrorAlert(i18n.t('Call_unreachable'));
  };
  // A conference of the phone's own may ask something before its user is in it.
  const isCovered = state === 'waiting' || (state === 'started' && !conference?.canHangUp);

  return (
    <View style={[styles.screen, { backgroundColor: previewBackground }]} testID="jitsi-meet-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor={previewBackground} />
      {!conference?.canHangUp && <CallBar onlyAudio={onlyAudio} onLeave={leave} />}
      <View style={styles.conference}>
        {conference && (
          <conference.View
            call={call}
            isStarted={state !== 'waiting'}
            onConferenceJoined={onJoined}
            onConferenceMissing={onMissing}
            onConferenceTerminated={onTerminated}
          />
        )}
        {isCovered && (
          <View style={[styles.waiting, { backgroundColor: previewBackground }]}>
            <LoadingIndicator size="large" color={previewTintColor} style={styles.indicator} />
            <Text style={[sharedStyles.textRegular, styles.hint, { color: previewTintColor }]}>
              {i18n.t('Connecting')}
            </Text>
          </View>
        )}
      </View>
    </View>
  );
}

/** Stands above the conference, whose own buttons may be anywhere in it. */
function CallBar({ onlyAudio, onLeave }: { onlyAudio: boolean; onLeave: () => void }) {
  const { top } = useSafeAreaInsets();
  const { previewTintColor, dangerColor } = useColors();
  return (
    <View style={[styles.bar, { paddingTop: top }]}>
      <CustomIcon name={onlyAudio ? 'phone' : 'camera'} size={20} color={previewTintColor} />
      <Text style={[sharedStyles.textSemibold, styles.title, { color: previewTintColor }]} numberOfLines={1}>
        {callTitle(onlyAudio)}
      </Text>
      <Touchable
        onPress={onLeave}
        hitSlop={6}
        style={[styles.leave, { backgroundColor: dangerColor }]}
        testID="jitsi-meet-view-leave"
      >
        <Text style={[sharedStyles.textSemibold, styles.leaveText, { color: previewTintColor }]}>
          {i18n.t('leave')}
        </Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 16 },
  title: { flex: 1, paddingVertical: 15, fontSize: 17, lineHeight: 26 },
  leave: { justifyContent: 'center', height: 36, paddingHorizontal: 18, borderRadius: 18 },
  // The word stands within sentences too.
  leaveText: { fontSize: 15, lineHeight: 20, textTransform: 'capitalize' },
  conference: { flex: 1 },
  waiting: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 12 },
  indicator: { padding: 0 },
  hint: { fontSize: 16, lineHeight: 24 },
});

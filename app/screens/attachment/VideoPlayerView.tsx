/*
 * Plays a downloaded video in a loop, with buttons of its own in place of the system's controls.
 * The lock state starts and pauses the player, and `useVideoReport` tells how playback fared. From
 * that the screen chooses between a note about the file and the button that starts a resting
 * video. If the route can find the message's id, a second button opens a sheet of reasons, and the
 * chosen one is reported to the server.
 */
import { useVideoPlayer, VideoView } from 'expo-video';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { useEscape } from '@/navigation/useEscape';
import { files } from '@/platform/files';
import { soundSession } from '@/platform/soundSession';
import { UnshownFile } from '@/screens/message/parts/UnshownFile';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { useAppSelector } from '@/store';
import { getUserSelector, isLocked } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import { useActionSheet } from '@/ui/ActionSheet';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { Touchable } from '@/ui/Touchable';

import { PlayAgain } from './PlayAgain';
import { useVideoReport, type VideoOutcome } from './useVideoReport';

/**
 * Told to the action sheet and used by the title's own style, so that the room kept and the room
 * taken agree.
 */
const HEADER_HEIGHT = 44;
/**
 * Each text is both the label in the sheet and the reason sent to the server, so new wording
 * changes the reports too.
 */
const REASONS = ['该视频包含露骨色情内容', '该视频涉毒涉赌诈骗等其他违法内容'];

/**
 * Ends without a word if there is no context or no way to find the message. The id is looked up
 * only now, after the user has chosen, and a failure there is shown just like one of the report
 * itself.
 */
async function report(findMessageId: (() => Promise<string>) | undefined, reason: string) {
  const context = getContext();
  if (!context || !findMessageId) return;
  try {
    await context.client.reportMessage(await findMessageId(), reason);
    showErrorAlert('消息举报成功', i18n.t('Message_Reported'));
  } catch (error) {
    showFailure(error);
  }
}

/** A downloaded video over the whole window, again and again until the screen is left. */
export function VideoPlayerView({ navigation, route }: ScreenProps<'VideoPlayerView'>) {
  const { top } = useSafeAreaInsets();
  const { previewTintColor } = useColors();
  const { showActionSheet } = useActionSheet();
  // The second argument sets the player up as it is created, before the effect below first plays
  // it. With `staysActiveInBackground` it isn't paused when the app leaves the foreground; the
  // lock still pauses it.
  const player = useVideoPlayer(files.uri(route.params.videoPath), (created) => {
    created.loop = true;
    created.staysActiveInBackground = true;
  });
  useEffect(() => soundSession.hold(), []);

  useEscape(navigation.goBack);
  const isBehindLock = useAppSelector(isLocked);
  // Runs on mount and at each change of the lock, so a video that the lock has paused goes on by
  // itself after unlocking. Voice messages are stopped first.
  useEffect(() => {
    if (isBehindLock) return player.pause();
    voicePlayer.stop();
    player.play();
  }, [player, isBehindLock]);

  const view = useRef<VideoView>(null);
  const [outcome, setOutcome] = useState<VideoOutcome>();
  useVideoReport(player, view, setOutcome);
  const user = useAppSelector(getUserSelector);
  const baseUrl = useAppSelector((state) => state.server.server);

  // Both are optional: without `findMessageId` there is no report button, and without `file` no
  // note, even if the video fails.
  const { findMessageId, file } = route.params;
  const showActionMenu = () =>
    showActionSheet({
      customHeader: <ReportTitle />,
      headerHeight: HEADER_HEIGHT,
      options: REASONS.map((title) => ({
        title,
        icon: 'flag',
        // The promise can be dropped, because `report` catches its errors and shows them itself.
        onPress: () => void report(findMessageId, title),
      })),
      hasCancel: true,
    });

  // The note and `PlayAgain` exclude each other: a video with no pictures to show gets no button
  // to start it. The bar comes last, so it lies above the video, and begins below the safe area's
  // upper edge.
  return (
    <View style={styles.screen} testID="video-player-view">
      <ThemedStatusBar barStyle="light-content" backgroundColor="#000000" />
      <VideoView
        ref={view}
        player={player}
        contentFit="contain"
        playsInline
        nativeControls={false}
        style={styles.video}
      />
      {file && outcome && outcome !== 'seen' ? (
        <View style={styles.note}>
          <UnshownFile {...file} user={user} baseUrl={baseUrl} />
        </View>
      ) : (
        <PlayAgain player={player} />
      )}
      <View style={[styles.bar, { top }]}>
        <Touchable
          onPress={() => navigation.goBack()}
          accessibilityLabel={i18n.t('Close')}
          style={styles.button}
          testID="video-player-close"
        >
          <CustomIcon name="close" size={24} color={previewTintColor} />
        </Touchable>
        {findMessageId ? (
          <Touchable
            onPress={showActionMenu}
            accessibilityLabel={i18n.t('Report')}
            style={styles.button}
            testID="video-player-report"
          >
            <CustomIcon name="warning" size={24} color={previewTintColor} />
          </Touchable>
        ) : null}
      </View>
    </View>
  );
}

/**
 * Reads the colours itself, as the sheet draws it outside this screen's own tree.
 */
function ReportTitle() {
  const { auxiliaryText } = useColors();
  return (
    <View style={styles.header}>
      <Text style={[sharedStyles.textRegular, styles.title, { color: auxiliaryText }]}>视频违规举报</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000000' },
  video: { flex: 1, width: '100%', height: '100%' },
  note: { position: 'absolute', top: '40%', alignSelf: 'center', height: 120 },
  bar: {
    position: 'absolute',
    start: 0,
    end: 0,
    flexDirection: 'row',
    justifyContent: 'space-between',
    padding: 8,
  },
  button: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.4)',
  },
  header: { height: HEADER_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 16, lineHeight: 24 },
});

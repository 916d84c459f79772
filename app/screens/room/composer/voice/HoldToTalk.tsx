/*
 * Draws the bar that is held to speak, and an overlay with the seconds while a recording runs.
 * Touches go to one hold object, which reports back through its listener: the seconds become
 * state, a finished file goes to the parent, and failures become alerts. The finger or the app
 * leaving the front releases the hold, which may still send; unmounting cancels it.
 */
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import type { KeptFile } from '@/platform/files.types';
import { useAppSelector } from '@/store';
import { isAppInFront } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { createHoldToRecord } from './holdToRecord';

type Props = { onRecorded: (file: KeptFile, seconds: number) => void };

/** A thumb that speaks wanders. */
const ANYWHERE = 100_000;

/** Records a voice message for as long as it is held. */
export function HoldToTalk({ onRecorded }: Props) {
  const { chatComponentBackground, titleText, tintColor, buttonText } = useColors();
  const [seconds, setSeconds] = useState<number>();
  const [isHeld, setHeld] = useState(false);
  // React calls the factory as an initializer, so the same hold stays across renders. A new one
  // would know nothing of a recording that is running.
  const [hold] = useState(createHoldToRecord);
  // Set again whenever onRecorded changes, so a recording begun under an older callback reports to
  // the newest one.
  useEffect(() => {
    hold.listen({
      onSeconds: setSeconds,
      onFinish: onRecorded,
      onTooShort: () => showErrorAlert('您录制的时间过短，请重新录制', i18n.t('Oops')),
      onRefused: () =>
        showErrorAlert(i18n.t('Microphone_Permission_Message'), i18n.t('Microphone_Permission')),
      onFailed: showFailure,
    });
  }, [hold, onRecorded]);
  // Only a cleanup, run at unmount since hold keeps its identity. After a release it changes
  // nothing: cancel ignores a hold that has ended.
  useEffect(() => () => void hold.cancel(), [hold]);
  // Phones lift the finger as the user leaves the app. A browser doesn't, and whoever is heard later may be somebody else.
  const isInFront = useAppSelector(isAppInFront);
  // This also runs at mount, where release finds no hold and returns.
  useEffect(() => {
    if (!isInFront) void hold.release();
  }, [hold, isInFront]);

  // Each new second redraws the component during a hold; the memo keeps the gesture under the
  // finger the same object.
  const gesture = useMemo(
    () =>
      Gesture.LongPress()
        .runOnJS(true)
        .minDuration(0)
        .maxDistance(ANYWHERE)
        .shouldCancelWhenOutside(false)
        .onBegin(() => {
          setHeld(true);
          void hold.press();
        })
        .onFinalize(() => {
          // Finalizing follows success and failure alike, so a press that began is also let go
          // when the system takes the touch away.
          setHeld(false);
          void hold.release();
        }),
    [hold],
  );

  // Compared with undefined because 0 is a real value: it is reported as soon as the microphone is
  // open.
  const isRecording = seconds !== undefined;
  return (
    <>
      <GestureDetector gesture={gesture}>
        <View
          accessible
          accessibilityRole="button"
          style={[styles.bar, { backgroundColor: chatComponentBackground }, isHeld && styles.held]}
          testID="messagebox-record-button"
        >
          <Text selectable={false} style={[sharedStyles.textMedium, styles.label, { color: titleText }]}>
            按住说话
          </Text>
        </View>
      </GestureDetector>
      {isRecording && (
        <View style={styles.overlay} pointerEvents="none" testID="messagebox-recording">
          <View style={[styles.sign, { backgroundColor: tintColor }]}>
            <CustomIcon name="microphone" size={56} color={buttonText} />
            <Text style={[sharedStyles.textSemibold, styles.label, { color: buttonText }]}>{seconds}</Text>
          </View>
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  bar: { flex: 1, minHeight: 40, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.8 },
  label: { fontSize: 16 },
  overlay: {
    position: 'absolute',
    top: -400,
    start: 0,
    end: 0,
    height: 400,
    alignItems: 'center',
    justifyContent: 'center',
  },
  sign: { width: 150, height: 150, borderRadius: 4, alignItems: 'center', justifyContent: 'center', gap: 8 },
});

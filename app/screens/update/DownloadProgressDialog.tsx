/*
 * Runs one download per attempt from an effect and draws the state it has reached: percentage and
 * bar while there is no outcome, then either an install button or the error's text with a retry
 * button. Progress and outcome are separate states, so the sizes stay on screen after the download
 * has settled. A retry clears both and changes the attempt number, which makes the effect start
 * over.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { type AppPackage, downloadAppPackage } from '@/platform/appPackage';
import { NoticeButton, NoticeFrame } from '@/ui/NoticeFrame';
import { sharedStyles } from '@/ui/sharedStyles';

import type { Update } from './checkVersion';

/**
 * A total of 1 keeps the first share at 0 / 1 = 0; with 0 it would be NaN, in the title and in the
 * bar's width.
 */
const NOTHING = { loaded: 0, total: 1 };
const MEGABYTE = 1024 * 1024;

/** In megabytes, cut to one decimal place. */
const size = (bytes: number) => Math.floor((bytes * 10) / MEGABYTE) / 10;

/** Nothing but digits and dots of what the web site says gets into a path. */
const fileName = ({ version }: Update) => `hlv${version.replace(/[^\d.]/g, '')}.apk`;

/**
 * Told apart by key and not by value, so a rejection with undefined still counts as an error.
 */
type Outcome = { downloaded: AppPackage } | { error: unknown };

/** Loads an update and hands it to whoever installs it. Only an update that is no must can be left for later. */
export function DownloadProgressDialog({ update, onClose }: { update: Update; onClose: () => void }) {
  const [{ loaded, total }, setProgress] = useState(NOTHING);
  const [outcome, setOutcome] = useState<Outcome>();
  const [attempt, setAttempt] = useState(1);

  useEffect(() => {
    const controller = new AbortController();
    const { signal } = controller;
    const settle = (result: Outcome) => {
      // An aborted attempt may still settle later; without this check its result would replace the
      // state of the attempt that followed.
      if (!signal.aborted) setOutcome(result);
    };
    downloadAppPackage(update.url, {
      name: fileName(update),
      signal,
      onProgress: (loadedNow, totalNow) => setProgress({ loaded: loadedNow, total: totalNow }),
    }).then(
      (downloaded) => settle({ downloaded }),
      (error) => {
        if (!signal.aborted) logError(error);
        settle({ error });
      },
    );
    // Runs on unmount and before each new attempt. The caller must pass the same update object on
    // every render, since a new one would abort the download and begin again.
    return () => controller.abort();
  }, [update, attempt]);

  const retry = () => {
    setProgress(NOTHING);
    setOutcome(undefined);
    setAttempt(attempt + 1);
  };

  // Capped at 1, so more bytes than announced cannot push the bar out of its frame. With 5,000,000
  // of 10,485,760 bytes the share is 0.4768: the title says 47% and the bar is about 95 wide.
  const share = Math.min(loaded / total, 1);
  let title = `正在下载${Math.floor(share * 100)}%`;
  let next = (
    <View style={styles.frame}>
      <View style={[styles.bar, { width: share * BAR_WIDTH }]} testID="update-progress" />
    </View>
  );
  if (outcome && 'downloaded' in outcome) {
    const { downloaded } = outcome;
    title = '下载完成';
    next = <NoticeButton title="立即安装" isLarge onPress={() => downloaded.install().catch(showFailure)} />;
  } else if (outcome) {
    title = errorText(outcome.error) ?? '';
    next = <NoticeButton title={i18n.t('Try_again')} onPress={retry} />;
  }

  return (
    <NoticeFrame title={title} isAtOnce>
      {next}
      <Text style={[sharedStyles.textRegular, styles.sizes]}>
        {size(loaded)}M / {size(total)}M
      </Text>
      {outcome && !update.isForced ? <NoticeButton title="稍后再说" isQuiet onPress={onClose} /> : null}
    </NoticeFrame>
  );
}

/**
 * The frame adds 2 for its padding and two hairlines for its border, which leaves exactly this
 * width inside for a full bar.
 */
const BAR_WIDTH = 200;

const styles = StyleSheet.create({
  frame: {
    // Reads from the left like the sizes below it.
    direction: 'ltr',
    width: BAR_WIDTH + 2 + 2 * StyleSheet.hairlineWidth,
    height: 14,
    padding: 1,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: '#a2a2a2',
  },
  bar: { height: '100%', backgroundColor: '#08c15c' },
  sizes: {
    fontSize: 12,
    lineHeight: 20,
    color: '#2f343d',
    marginTop: 20,
    marginBottom: 10,
    fontVariant: ['tabular-nums'],
  },
});

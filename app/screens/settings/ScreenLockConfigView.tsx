/*
 * Reads the current server's record from the database and offers its lock settings: on or off,
 * passcode, biometry and the time until it locks. The record is the shared state: the switches and
 * time rows write to it through saveScreenLock and are drawn from it again, so no copy of a
 * setting is kept here. Settings of the server can take the choice away, by forcing the lock and
 * by demanding a time.
 */
import { Q } from '@nozbe/watermelondb';
import { useEffect, useState } from 'react';

import { DatabaseManager, type ServerRecord, useQuery } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { type Row, RowSections } from '@/screens/shared/RowSections';
import { useAppSelector } from '@/store';
import { DEFAULT_AUTO_LOCK } from '@/sync/screenLock/constants';
import {
  changePasscode,
  checkHasPasscode,
  saveScreenLock,
  supportedBiometryLabel,
} from '@/sync/screenLock/localAuthentication';
import * as List from '@/ui/List';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

const TIMES: [seconds: number, title: TextKey][] = [
  [60, 'Local_authentication_auto_lock_60'],
  [300, 'Local_authentication_auto_lock_300'],
  [900, 'Local_authentication_auto_lock_900'],
  [1800, 'Local_authentication_auto_lock_1800'],
  [3600, 'Local_authentication_auto_lock_3600'],
];
/**
 * A WatermelonDB query by itself tells of rows that come and go, not of changed fields. Naming the
 * columns drawn here lets a saved change show on the open screen.
 */
const COLUMNS = ['auto_lock', 'auto_lock_time', 'biometry'];

/** Whether, when and how the chats of the current server are locked. */
export function ScreenLockConfigView() {
  const server = useAppSelector((state) => state.server.server);
  const servers = DatabaseManager.servers.get('servers');
  const { rows } = useQuery(servers.query(Q.where('id', server)), { columns: COLUMNS });
  // There is no record until the query has answered, nor if none has this id; the container is
  // then empty.
  const record = rows?.[0];
  return (
    <ThemedSafeAreaView testID="screen-lock-config-view">
      <ThemedStatusBar />
      <List.Container>{record ? <ScreenLock record={record} /> : null}</List.Container>
    </ThemedSafeAreaView>
  );
}

function ScreenLock({ record }: { record: ServerRecord }) {
  const { autoLock, biometry } = record;
  const isForced = useAppSelector((state) => state.settings.Force_Screen_Lock === true);
  const [biometryLabel, setBiometryLabel] = useState<string | null>(null);
  // The void drops the promise, since an effect may return nothing but a cleanup function.
  useEffect(() => void supportedBiometryLabel().then(setBiometryLabel), []);

  const toggleLock = async (isOn: boolean) => {
    logEvent(events.SLC_TOGGLE_AUTOLOCK);
    try {
      // Without a passcode there is no lock: one that is called off leaves it off.
      if (isOn) await checkHasPasscode({ force: false, serverRecord: record });
      // The time goes back to the default whether the lock is turned on or off, so one chosen
      // earlier does not outlast the switch.
      await saveScreenLock(record, { autoLock: isOn, autoLockTime: DEFAULT_AUTO_LOCK });
    } catch (error) {
      showFailure(error);
    }
  };
  const toggleBiometry = (isOn: boolean) => {
    logEvent(events.SLC_TOGGLE_BIOMETRY);
    void saveScreenLock(record, { biometry: isOn });
  };
  const choosePasscode = () => {
    logEvent(events.SLC_CHANGE_PASSCODE);
    changePasscode().catch(showFailure);
  };

  // Takes a title that is already translated, because the switch needs the same text as its
  // accessibility label; hence translateTitle is off.
  const withSwitch = (
    title: string,
    value: boolean,
    onValueChange: (isOn: boolean) => void,
    disabled = false,
  ) => ({
    title,
    translateTitle: false,
    disabled,
    control: () => (
      <Switch value={value} onValueChange={onValueChange} disabled={disabled} accessibilityLabel={title} />
    ),
  });
  const lock: Row = {
    testID: 'screen-lock-config-view-lock',
    ...withSwitch(i18n.t('Local_authentication_unlock_option'), Boolean(autoLock), toggleLock, isForced),
  };
  const passcode: Row = {
    title: 'Local_authentication_change_passcode',
    testID: 'screen-lock-config-view-passcode',
    showActionIndicator: true,
    onPress: choosePasscode,
  };
  // Built even while the label is null, but shown only once there is one.
  const biometrics: Row = {
    testID: 'screen-lock-config-view-biometry',
    ...withSwitch(
      i18n.t('Local_authentication_unlock_with_label', { label: biometryLabel }),
      Boolean(biometry),
      toggleBiometry,
    ),
  };

  return (
    <>
      <RowSections sections={[autoLock ? [lock, passcode] : [lock]]} info="Local_authentication_info" />
      {autoLock ? (
        <>
          <RowSections sections={[biometryLabel ? [biometrics] : []]} />
          <LockTimes record={record} isForced={isForced} />
        </>
      ) : null}
    </>
  );
}

/** After how long away the lock shows. */
function LockTimes({ record, isForced }: { record: ServerRecord; isForced: boolean }) {
  // A stored 0 would count as chosen; the default stands in for null and undefined alone.
  const chosen = record.autoLockTime ?? DEFAULT_AUTO_LOCK;
  // A missing or unreadable setting gives NaN or 0, and both end as 0, which fixes nothing even
  // when the lock is forced.
  const demanded = useAppSelector((state) => Number(state.settings.Force_Screen_Lock_After) || 0);
  const isFixed = isForced && demanded > 0;

  // Once there, it can be returned to while the screen is open.
  const isOwn = demanded === chosen && !TIMES.some(([seconds]) => seconds === demanded);
  // Say the server demands 600 and 600 is stored: it is not in TIMES, so it gets a row of its own.
  // After a press on 300 isOwn is false, but this stays true and the row for 600 remains. A demand
  // of 300 is in the list already and adds nothing.
  const [isOffered, setOffered] = useState(isOwn);
  // Setting state while rendering makes React render again at once. The check of isOffered ends
  // that after one round.
  if (isOwn && !isOffered) setOffered(true);

  const toRow = (seconds: number, title: string): Row => ({
    title,
    translateTitle: false,
    testID: `screen-lock-config-view-${seconds}`,
    disabled: isFixed,
    choice: { role: 'radio', checked: seconds === chosen },
    onPress: () => {
      logEvent(events.SLC_CHANGE_AUTOLOCK_TIME);
      void saveScreenLock(record, { autoLockTime: seconds });
    },
  });
  const ofServer = toRow(demanded, i18n.t('After_seconds_set_by_admin', { seconds: demanded }));
  const standard = TIMES.map(([seconds, title]) => toRow(seconds, i18n.t(title)));
  // A fixed time stands alone as a disabled row. Otherwise the five standard times are offered,
  // followed by the server's own if it was ever the chosen one here.
  return <RowSections sections={[isFixed ? [ofServer] : isOffered ? [...standard, ofServer] : standard]} />;
}

import { Q } from '@nozbe/watermelondb';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';

import { type SubscriptionRecord, useQuery } from '@/database';
import type { TextKey } from '@/i18n';
import { AppEventEmitter, type AppEvents } from '@/lib/appEvents';
import { MessageStatus } from '@/lib/messageStatus';
import { useLatest } from '@/lib/useLatest';
import { NavigationService } from '@/navigation/NavigationService';
import { EncryptionStrip } from '@/screens/security/EncryptionBanner';
import { useAppSelector } from '@/store';
import type { ServerContext } from '@/sync/context';
import { resendMessage } from '@/sync/messages';

type Props = { context: ServerContext; room: Partial<SubscriptionRecord> & { rid: string } };

/** Why a message could not be encrypted, and what was at hand then. */
type Obstacle = { reason: TextKey; keys: string };

/**
 * Tells why messages of an encrypted room were not sent, once for all of them, and leads to the password where it is missing.
 * They go out by themselves when what was missing is there, as long as the room stays open.
 */
export function UnencryptedNotice({ context, room }: Props) {
  const { rid, encrypted, E2EKey } = room;
  const hasOwnKeys = useAppSelector((state) => state.encryption.enabled);
  const keys = JSON.stringify([hasOwnKeys, encrypted, E2EKey]);
  const keysRef = useLatest(keys);
  const [obstacles, setObstacles] = useState(new Map<string, Obstacle>());

  useEffect(() => {
    const note = (told: AppEvents['NOT_ENCRYPTED']) => {
      if (told.rid !== rid) return;
      const obstacle = { reason: told.reason, keys: keysRef.current };
      setObstacles((known) => new Map(known).set(told.id, obstacle));
    };
    AppEventEmitter.on('NOT_ENCRYPTED', note);
    return () => AppEventEmitter.off('NOT_ENCRYPTED', note);
  }, [rid, keysRef]);

  // By their ids: to look through the room would take longer the longer its history is, at every change. Also those that are
  // being tried again: a notice that goes and comes back would push the messages away.
  const isTold = Q.where('id', Q.oneOf([...obstacles.keys()]));
  const isHeld = Q.where('status', Q.notEq(MessageStatus.SENT));
  const { rows: held = [] } = useQuery(
    obstacles.size ? context.database.get('messages').query(isTold, isHeld, Q.sortBy('ts', Q.asc)) : null,
    { subject: `unencrypted ${rid}`, columns: ['status'] },
  );
  const due = held
    .filter(({ id, status }) => status === MessageStatus.ERROR && (obstacles.get(id)?.keys ?? keys) !== keys)
    .map(({ id }) => id);

  const dueNow = due.join();
  const findObstacle = useEffectEvent((id: string) => obstacles.get(id));
  const tried = useRef(new WeakSet<Obstacle>());
  useEffect(() => {
    for (const id of dueNow.split(',').filter(Boolean)) {
      const obstacle = findObstacle(id);
      // What fails for another reason now would be sent again without end.
      if (!obstacle || tried.current.has(obstacle)) continue;
      tried.current.add(obstacle);
      const forget = (known: typeof obstacles) => new Map([...known].filter(([, each]) => each !== obstacle));
      void resendMessage(context, { id }).then(() => setObstacles(forget));
    }
  }, [context, dueNow]);

  const reason = obstacles.get(held.at(-1)?.id ?? '')?.reason;
  if (!reason) return null;
  const enterPassword = () => NavigationService.navigate('E2EEnterYourPasswordView');
  return (
    <View accessibilityRole="alert">
      <EncryptionStrip
        text={reason}
        onPress={reason === 'Encryption_needs_password' ? enterPassword : undefined}
        testID="room-unencrypted"
      />
    </View>
  );
}

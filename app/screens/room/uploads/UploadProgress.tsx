import { Q } from '@nozbe/watermelondb';
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { type MessageRecord, type UploadRecord, useQuery } from '@/database';
import i18n from '@/i18n';
import { canUploadFile, uploadRefusalText } from '@/lib/canUploadFile';
import { refusalReason } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { name as readName } from '@/lib/shapes';
import { showFailure } from '@/lib/showFailure';
import { announce } from '@/platform/announce';
import { Refusal } from '@/platform/refusal';
import { mayCaptionBeRead } from '@/screens/shared/askToSendInClear';
import { useAppSelector } from '@/store';
import { getRoomInFront, isOnline } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';
import {
  cancelUpload,
  endArrived,
  failUnlessSent,
  isUploadActive,
  isUploading,
  isVoice,
  removeUpload,
  retryUpload,
} from '@/sync/uploads';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  context: ServerContext;
  rid: string;
  /** Set where a thread is open. */
  tmid?: string;
  /** This page has just begun to upload something for the very place that is open. */
  onBegin: () => void;
};

const COLUMNS = ['progress', 'error'];

/** The files on their way to a room, over the top of its messages. */
export function UploadProgress({ context, rid, tmid, onBegin }: Props) {
  const uploads = context.database.get('uploads').query(Q.where('rid', rid));
  const { rows } = useQuery(uploads, { columns: COLUMNS });
  useInterrupted(context, rows);
  useArrivals(context, rid, rows);
  useBegun(rows, tmid, onBegin);
  const isConnected = useAppSelector(isOnline);
  useEffect(() => {
    if (isConnected) void endArrived(context, rid).catch(logError);
  }, [context, rid, isConnected]);
  if (!rows?.length) return null;
  return (
    <ScrollView style={styles.layer} contentContainerStyle={styles.rows} testID="room-uploads">
      {rows.map((upload) => (
        <Upload key={upload.id} context={context} upload={upload} />
      ))}
    </ScrollView>
  );
}

/**
 * What an earlier run of the app left unfinished has failed, and so has what the share window was at when it ended, be it
 * while the room is open.
 */
function useInterrupted(context: ServerContext, rows: UploadRecord[] | undefined) {
  const awaited = useRef(new Set<string>());
  useEffect(() => {
    for (const row of rows ?? []) {
      const { id } = row;
      if (row.error || isUploadActive(id) || awaited.current.has(id)) continue;
      awaited.current.add(id);
      void failUnlessSent(context, row).finally(() => awaited.current.delete(id));
    }
  }, [context, rows]);
}

/**
 * A phone's system finishes uploads without the app: then only a message with a file of that name tells that one of them may
 * have arrived after all.
 */
function useArrivals(context: ServerContext, rid: string, rows: UploadRecord[] | undefined) {
  useEffect(() => {
    if (!rows?.length) return;
    const look = async ({ subscription, u, attachments = [] }: MessageRecord) => {
      if (subscription.id !== rid || u?._id !== context.database.person) return;
      const alike = rows.filter(({ name }) => attachments.some(({ title }) => title === readName(name)));
      // It is the file that this page is at, and must not pass for an earlier one.
      if (alike.some(({ id }) => isUploading(id))) return;
      // A message ends one of them. To ask about all of nine pictures each time is more than a server takes in a minute.
      for (const row of alike) if (await failUnlessSent(context, row)) return;
    };
    return context.database.get('messages').experimentalSubscribe((changes) => {
      for (const { record, type } of changes) if (type === 'created') look(record).catch(logError);
    });
  }, [context, rid, rows]);
}

/** Files that are sent together begin one after the other: each is stored for itself. */
const TOGETHER_MS = 3000;

/** Tells once of the uploads that begin together, also anew, while the place is before its user: who then reads on stays there. */
function useBegun(rows: UploadRecord[] | undefined, tmid: string | undefined, onBegin: () => void) {
  const isInFront = useIsFocused();
  const known = useRef<Set<string>>(undefined);
  const lastBegun = useRef(-Infinity);
  const tell = useEffectEvent(() => {
    if (!isInFront) return;
    const now = performance.now();
    if (now - lastBegun.current > TOGETHER_MS) onBegin();
    lastBegun.current = now;
  });
  useEffect(() => {
    if (!rows) return;
    const running = rows.filter(({ error }) => !error);
    const isNew = ({ id, tmid: thread }: UploadRecord) =>
      !known.current!.has(id) && isUploadActive(id) && (thread ?? undefined) === tmid;
    if (known.current && running.some(isNew)) tell();
    known.current = new Set(running.map(({ id }) => id));
  }, [rows, tmid]);
}

/** Has a screen reader say what fails while the user is here. */
function useToldFailure({ subscription, error }: UploadRecord, text: string) {
  const isInFront = useAppSelector((state) => getRoomInFront(state)?.rid === subscription.id);
  const hadFailed = useRef(error);
  useEffect(() => {
    if (error && !hadFailed.current && isInFront) announce(text);
    hadFailed.current = error;
  }, [error, isInFront, text]);
}

/** Its caption may have been written before the room was encrypted. */
async function mayBeSent(context: ServerContext, { description, type, subscription }: UploadRecord) {
  const isWritten = !!description && !isVoice(type, description);
  return !isWritten || mayCaptionBeRead(context, subscription.id!);
}

function Upload({ context, upload }: { context: ServerContext; upload: UploadRecord }) {
  const { chatComponentBackground, borderColor, bodyText, tintColor, dangerColor, auxiliaryText } =
    useColors();
  const { progress, error } = upload;
  const name = isVoice(upload.type, upload.description) ? i18n.t('Audio') : upload.name;
  // What is allowed may have changed since it was chosen. Then no further try helps.
  const maxSize = useAppSelector((state) => state.settings.FileUpload_MaxFileSize) as number | undefined;
  const allowList = useAppSelector((state) => state.settings.FileUpload_MediaTypeWhiteList) as
    string | undefined;
  const refusal = error ? canUploadFile(upload, allowList, maxSize).error : undefined;
  const obstacle = refusal && uploadRefusalText(refusal, maxSize);
  const reason = error && upload.refusal ? refusalReason(new Refusal(upload.refusal)) : undefined;
  // The server may take its time to say whether the room is encrypted, and nobody is to be asked twice.
  const isAsking = useRef(false);
  const retry = async () => {
    if (isAsking.current) return;
    isAsking.current = true;
    try {
      if (!(await mayBeSent(context, upload))) return;
    } finally {
      isAsking.current = false;
    }
    await retryUpload(context, upload);
  };
  const state = `${i18n.t(error ? 'Error_uploading' : 'Uploading')} ${name}`;
  useToldFailure(upload, [state, obstacle ?? reason].filter(Boolean).join(', '));
  return (
    <View
      style={[styles.row, { backgroundColor: chatComponentBackground, borderColor }]}
      testID="room-upload"
    >
      <CustomIcon
        name={error ? 'warning' : 'attach'}
        size={20}
        color={error ? dangerColor : tintColor}
        style={styles.glyph}
      />
      <View style={styles.text}>
        <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.line, { color: bodyText }]}>
          {state}
        </Text>
        {obstacle && (
          <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.line, { color: dangerColor }]}>
            {obstacle}
          </Text>
        )}
        {error && !obstacle && (
          <View style={styles.refused}>
            <Touchable
              onPress={() => void retry().catch(showFailure)}
              hitSlop={12}
              accessibilityLabel={`${i18n.t('Try_again')}: ${name}`}
              testID="room-upload-retry"
            >
              <Text style={[sharedStyles.textMedium, styles.line, { color: tintColor }]}>
                {i18n.t('Try_again')}
              </Text>
            </Touchable>
            {reason && (
              <Text
                numberOfLines={1}
                style={[sharedStyles.textRegular, styles.line, styles.reason, { color: dangerColor }]}
              >
                {reason}
              </Text>
            )}
          </View>
        )}
      </View>
      <Touchable
        onPress={() => void (error ? removeUpload : cancelUpload)(context, upload)}
        accessibilityLabel={`${i18n.t('Cancel')}: ${name}`}
        style={styles.close}
        testID="room-upload-cancel"
      >
        <CustomIcon name="close" size={20} color={auxiliaryText} />
      </Touchable>
      {!error && <View style={[styles.bar, { width: `${progress}%`, backgroundColor: tintColor }]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, start: 0, end: 0, maxHeight: 246 },
  rows: { gap: 10 },
  row: {
    height: 54,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  glyph: { marginHorizontal: 16 },
  text: { flex: 1, alignItems: 'flex-start' },
  refused: { flexDirection: 'row', gap: 12 },
  line: { fontSize: 14, lineHeight: 20 },
  reason: { flexShrink: 1 },
  close: { width: 48, height: 54, alignItems: 'center', justifyContent: 'center' },
  bar: { position: 'absolute', start: 0, bottom: 0, height: 3 },
});

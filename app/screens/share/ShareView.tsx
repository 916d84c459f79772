/*
 * Lets the user look over chosen files and hands them to the upload. The files come in with the
 * route; those that are removed, or reported as left, are deleted from the device's storage. A
 * refusal for the room is passed to the frame, which hides the files but keeps them mounted.
 */
import { useLayoutEffect, useState } from 'react';

import { logError } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { useEscape } from '@/navigation/useEscape';
import { files } from '@/platform/files';
import { sendFile } from '@/screens/room/uploads/sendFile';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';

import { type FileToSend, ShareFiles } from './ShareFiles';
import { ShareFrame, shareHeader } from './ShareFrame';
import { useRefusal } from './useRefusal';

type Props = ScreenProps<'ShareView'>;

function CloseButton({ navigation }: Pick<Props, 'navigation'>) {
  const { previewTintColor } = useColors();
  return <HeaderButton.CloseModal navigation={navigation} buttonStyle={{ color: previewTintColor }} />;
}

/**
 * Nobody waits for the deletion, so its failure is caught here and only logged.
 */
const forget = (path: string) => void files.remove(path).catch(logError);

/** What the user has chosen for a room, before it is sent. The room shows how the sending goes. */
export function ShareView({ navigation, route }: Props) {
  const { rid, room, thread, attachments } = route.params;
  // getContext is passed uncalled and runs once, at the first render. The files therefore go to
  // the server that was current then, even if another one is chosen meanwhile.
  const [context] = useState(getContext);
  const refusal = useRefusal(route.params);
  useEscape(navigation.pop);

  // A layout effect runs before the screen is painted, so the default header does not flash up.
  useLayoutEffect(() => {
    navigation.setOptions({
      ...shareHeader(route.params),
      headerLeft: () => <CloseButton navigation={navigation} />,
    });
  }, [navigation, route]);

  const send = (taken: FileToSend[]) => {
    navigation.pop();
    if (!context) return;
    // The uploads start side by side and are not awaited: they go on after this page has been
    // popped.
    for (const each of taken) void sendFile(context, { rid, tmid: thread?.id, ...each });
  };

  return (
    <ShareFrame refusal={refusal}>
      <ShareFiles
        context={context}
        rid={rid}
        room={room}
        files={attachments}
        onSend={send}
        onRemove={forget}
        onLeft={forget}
      />
    </ShareFrame>
  );
}

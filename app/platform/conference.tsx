/*
 * Shows a conference in a native view and drives it through the native module of the same name.
 * Without the module, the export is null and the view is not asked for. Once started, an effect
 * places the call, while the view's events report joining and ending.
 */
import { requireNativeView, requireOptionalNativeModule } from 'expo';
import { useEffect } from 'react';
import { StyleSheet, type ViewProps } from 'react-native';

import type { Conference, ConferenceCall, ConferenceViewProps } from './conference.types';

type NativeCalls = {
  call(url: string, user: ConferenceCall['user']): void;
  audioCall(url: string, user: ConferenceCall['user']): void;
  endCall(): void;
};

const NAME = 'JitsiMeet';

/** An operator brings the conference service into a build as a native module of this name. */
const native = requireOptionalNativeModule<NativeCalls>(NAME);

function createConference(calls: NativeCalls): Conference {
  const NativeView = requireNativeView<
    ViewProps & Pick<ConferenceViewProps, 'onConferenceJoined' | 'onConferenceTerminated'>
  >(NAME);

  function View({ call, isStarted, onConferenceJoined, onConferenceTerminated }: ConferenceViewProps) {
    useEffect(() => {
      if (!isStarted) return undefined;
      if (call.onlyAudio) calls.audioCall(call.url, call.user);
      else calls.call(call.url, call.user);
      // Runs when the view goes, and also when call becomes another object, even one of equal
      // content: the running conference then ends before the next begins.
      return () => calls.endCall();
    }, [call, isStarted]);
    return (
      <NativeView
        style={StyleSheet.absoluteFill}
        onConferenceJoined={onConferenceJoined}
        onConferenceTerminated={onConferenceTerminated}
      />
    );
  }

  return { View, canHangUp: true };
}

export const conference: Conference | null = native && createConference(native);

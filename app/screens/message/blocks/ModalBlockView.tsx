/*
 * Shows a form and carries what is entered in it to the app on the server. The reducer from
 * formState holds the data, blocks, values and errors; controls reach it through KitContext, and
 * the app's answers reach it as events named after the view. The header gets its buttons in a
 * layout effect, and they call submit and cancel as effect events, so they see the latest values.
 * Submitting waits for the result and leaves when it is done, while cancelling leaves first and
 * tells the app afterwards.
 */
import { StackActions } from '@react-navigation/native';
import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useReducer, useRef, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';

import type { Attachment } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { useEscape } from '@/navigation/useEscape';
import { device } from '@/platform/device';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { formEvent, triggerBlockAction, triggerCancel, triggerSubmitView } from '@/sync/blocks';
import { getContext } from '@/sync/context';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

import { MessageContext } from '../MessageContext';
import { BlockList } from './BlockList';
import { changeForm, openForm, toViewState } from './formState';
import { KitContext, type KitEvent } from './KitContext';
import { textParser } from './readBlocks';

/** A form that an app on the server opened. */
export function ModalBlockView({ navigation, route }: ScreenProps<'ModalBlockView'>) {
  const { auxiliaryBackground } = useColors();
  const baseUrl = useAppSelector((state) => state.server.server);
  const user = useAppSelector(getUserSelector);
  // Taken once and kept, so every request of this form goes to the context it was opened under,
  // even if another becomes current.
  const [context] = useState(getContext);
  // openForm runs for the first render alone. Later changes come through change, so new route
  // params would not replace what was entered.
  const [{ data, blocks, values, errors }, change] = useReducer(changeForm, route.params.data, openForm);
  const [isSubmitting, setSubmitting] = useState(false);
  // Ahead of the drawing: a second press sends nothing.
  const isBusy = useRef(false);
  // These come from the state and not from the route, because an answer may bring a new view.
  const { viewId, appId, view, mid } = data;

  // Answers are heard by the name made from viewId. If an answer changes that id, the old name is
  // given up before the new one is taken.
  useEffect(() => {
    const name = formEvent(viewId);
    const onAnswer = (answer: object) => change({ type: 'answered', answer });
    AppEventEmitter.on(name, onAnswer);
    return () => AppEventEmitter.off(name, onAnswer);
  }, [viewId]);

  // Finds this form by its key, not by its place on top. With the routes home and form the index
  // is 1 and exactly this route is popped; at 0 nothing lies beneath it in this stack, so goBack
  // decides; at -1 it is already gone and nothing happens.
  const leave = () => {
    const { key, routes } = navigation.getState();
    const index = routes.findIndex((other) => other.key === route.key);
    // Another form may lie above, and this one may be gone already.
    if (index > 0) navigation.dispatch({ ...StackActions.pop(), source: route.key, target: key });
    else if (index === 0) navigation.goBack();
  };

  // An effect event, since the header keeps the function it was given until navigation or view
  // changes, and would otherwise send the values of that earlier render.
  const submit = useEffectEvent(async () => {
    if (isBusy.current || !context) return;
    isBusy.current = true;
    setSubmitting(true);
    try {
      // Without a truthy result the form stays open; errors or a new view have their own way in,
      // through the listener above.
      const isDone = await triggerSubmitView(context, { appId, viewId, state: toViewState(values) });
      if (isDone) leave();
    } catch (error) {
      // The form stays as it is, to be sent again.
      showFailure(error);
    } finally {
      // Both are cleared on success and on failure alike, or a failed submission could never be
      // repeated.
      isBusy.current = false;
      setSubmitting(false);
    }
  });

  // Leaving does not wait for the network. By the time the request could fail there is no form
  // left to show it on, so the failure is dropped.
  const cancelNow = () => {
    leave();
    if (context) triggerCancel(context, { appId, viewId, view, state: toViewState(values) }).catch(() => {});
  };
  const cancel = useEffectEvent(cancelNow);

  useEscape(cancelNow);

  // A layout effect puts title and buttons in place before the screen is painted. It runs again
  // when an update brings another view, and not on every keystroke.
  useLayoutEffect(() => {
    const [close, send] = [
      view?.close && textParser(view.close.text),
      view?.submit && textParser(view.submit.text),
    ];
    const button = (title: string, testID: string, onPress: () => void) => (
      <HeaderButton.Item title={title} onPress={onPress} buttonStyle={styles.headerButton} testID={testID} />
    );
    navigation.setOptions({
      title: textParser(view?.title),
      // A view that names no close text gets no button here; the same goes for submit on the
      // right.
      headerLeft: () =>
        close == null ? null : (
          <HeaderButton.Container left>
            {button(close, 'close-modal-uikit', () => cancel())}
          </HeaderButton.Container>
        ),
      headerRight: () =>
        send == null ? null : (
          <HeaderButton.Container>
            {button(send, 'submit-modal-uikit', () => void submit())}
          </HeaderButton.Container>
        ),
    });
  }, [navigation, view]);

  // The object changes only with what it is made of, so other renders, such as the one that shows
  // the loading indicator, do not redraw each control that reads it.
  const kit = useMemo(
    () => ({
      values,
      errors,
      showAttachment: (attachment: Attachment) =>
        NavigationService.navigate('AttachmentView', { attachment }),
      // Keeping and reporting are separate: this one changes the form's own state and sends
      // nothing.
      keep: (event: KitEvent) => change({ type: 'kept', event }),
      // The promise goes back to the control, which can wait for it and must deal with its
      // failure. Without a context nothing is sent.
      act: async ({ actionId, blockId, value }: KitEvent) =>
        context &&
        triggerBlockAction(context, {
          appId,
          actionId,
          blockId,
          value,
          container: { type: 'view', id: viewId },
          mid,
        }),
    }),
    [values, errors, context, appId, viewId, mid],
  );
  // Kept stable for the same reason as the kit: a new object would redraw all that reads the
  // context.
  const pictures = useMemo(() => ({ user, baseUrl }), [user, baseUrl]);

  return (
    <ThemedSafeAreaView style={{ backgroundColor: auxiliaryBackground }} testID="modal-block-view">
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={128} style={sharedStyles.container}>
        <ScrollView
          {...scrollPersistTaps}
          contentContainerStyle={[styles.content, device.isTablet && sharedStyles.tabletScreenContent]}
        >
          <MessageContext value={pictures}>
            <KitContext value={kit}>
              <BlockList blocks={blocks} />
            </KitContext>
          </MessageContext>
        </ScrollView>
      </KeyboardAvoidingView>
      {isSubmitting && (
        <View style={StyleSheet.absoluteFill}>
          <LoadingIndicator absolute size="large" />
        </View>
      )}
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  headerButton: { ...StyleSheet.flatten(sharedStyles.textSemibold), fontSize: 16 },
  content: { gap: 16, padding: 16, paddingBottom: 32 },
});

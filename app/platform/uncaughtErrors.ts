import type { UncaughtErrors } from './uncaughtErrors.types';

type RejectionTracker = (options: {
  allRejections: boolean;
  onUnhandled: (id: number, error: unknown) => void;
}) => void;

declare const HermesInternal: { enablePromiseRejectionTracker?: RejectionTracker } | undefined;

export const uncaughtErrors: UncaughtErrors = {
  listen(listener) {
    const systemHandler = ErrorUtils.getGlobalHandler();
    ErrorUtils.setGlobalHandler((error, isFatal) => {
      listener(error);
      systemHandler(error, isFatal);
    });

    // There is room for one tracker; in development React Native's own shows rejections on the screen.
    if (!__DEV__ && typeof HermesInternal !== 'undefined') {
      HermesInternal.enablePromiseRejectionTracker?.({
        allRejections: true,
        onUnhandled: (_id, error) => listener(error),
      });
    }
  },
};

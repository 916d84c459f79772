import 'react-native-gesture-handler/jestSetup';

jest.mock('react-native-worklets', () => require('react-native-worklets/src/mock'));
jest.mock('react-native-reanimated', () => require('react-native-reanimated/mock'));
jest.mock('@react-native-async-storage/async-storage', () =>
  require('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

// The preset's own mock fills in no random bytes, so every id made in a test would be the same, as would every digest.
jest.mock('expo-crypto', () => ({
  getRandomValues: (array: Uint8Array) => require('node:crypto').randomFillSync(array),
  CryptoDigestAlgorithm: { SHA256: 'sha256' },
  digestStringAsync: async (algorithm: string, text: string) =>
    require('node:crypto').createHash(algorithm).update(text).digest('hex'),
}));

// Their classes extend native ones, which are missing here.
jest.mock('expo-audio', () => ({ setIsAudioActiveAsync: async () => {} }));
jest.mock('expo-media-library', () => ({}));
jest.mock('expo-video', () => ({}));

// It waits for a second only, which a busy machine exceeds.
jest.mock('@testing-library/react-native', () => {
  const library = jest.requireActual('@testing-library/react-native');
  library.configure({ asyncUtilTimeout: 30_000 });
  return library;
});

// Looks for its native half as soon as it is loaded.
jest.mock('react-native-webview', () => ({}));

// Tells of a limit of the app that tests don't run in.
jest.mock('expo-notifications/build/warnOfExpoGoPushUsage', () => ({ warnOfExpoGoPushUsage() {} }));

// What is meant for whoever looks into a connection would bury what a test has to say.
console.debug = () => {};

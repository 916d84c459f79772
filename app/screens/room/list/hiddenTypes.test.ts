import { findHiddenTypes } from './hiddenTypes';

test.each([
  [
    'its own choice, where one entry stands for two types',
    ['mute_unmute', 'uj'],
    ['user-muted', 'user-unmuted', 'uj'],
  ],
  ['those of the server where nothing is chosen any more', [], ['ul']],
  ['those of the server where nothing ever was', undefined, ['ul']],
])('a room hides %s', (_name, ofRoom, hidden) => {
  expect(findHiddenTypes(ofRoom, ['ul'])).toEqual(hidden);
});

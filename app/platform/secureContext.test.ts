import { Platform } from 'react-native';

import { needsEncryption } from './secureContext';

test.each([
  ['android', 'http://chat.example.com', true],
  ['android', 'http://192.168.1.5:3000', true],
  ['android', 'https://chat.example.com', false],
  ['ios', 'http://chat.example.com:3000', true],
  ['ios', 'HTTP://10.example.com', true],
  ['ios', 'http://172.32.0.1', true],
  ['ios', 'http://172.16.0.1:3000', false],
  ['ios', 'http://office.local', false],
  ['ios', 'http://localhost:3000', false],
  ['ios', 'http://[fe80::1]:3000', false],
] as const)('on %s, %s is for https alone: %s', (os, server, expected) => {
  jest.replaceProperty(Platform, 'OS', os);
  expect(needsEncryption(server)).toBe(expected);
});

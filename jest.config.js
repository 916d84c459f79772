const expo = require('jest-expo/jest-preset');

// These ship modern modules under the "react-native" condition and need compiling too.
const compiled = ['immer', '@gorhom/.*', '@noble/.*'].join('|');

module.exports = {
  preset: 'jest-expo',
  cacheDirectory: '<rootDir>/.cache/jest',
  roots: ['<rootDir>/app', '<rootDir>/server', '<rootDir>/scripts'],
  testMatch: ['**/*.test.ts?(x)'],
  setupFiles: ['<rootDir>/jest.setup.ts'],
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/app/$1' },
  transformIgnorePatterns: expo.transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', `(?!(${compiled}|`),
  ),
};

const expo = require('jest-expo/jest-preset');

// These ship modern modules under the "react-native" condition and need compiling too.
const compiled = ['react-redux', 'markdown-it-cjk-friendly', 'get-east-asian-width'].join('|');

module.exports = {
  preset: 'jest-expo',
  cacheDirectory: '<rootDir>/.cache/jest',
  roots: ['<rootDir>/app', '<rootDir>/server', '<rootDir>/scripts'],
  // Generous, for busy machines.
  testTimeout: 180_000,
  testMatch: ['**/*.test.ts?(x)'],
  setupFiles: ['<rootDir>/jest.setup.ts'],
  setupFilesAfterEnv: ['<rootDir>/jest.retry.ts'],
  moduleNameMapper: {
    // Node.js has what a browser has, and no phone's module loads here.
    '^(@/platform|\\.)/sqlite/driver$': '<rootDir>/app/platform/sqlite/node/driver.ts',
    '^@/platform/subtle$': '<rootDir>/app/platform/subtle.web.ts',
    '^@/(.*)$': '<rootDir>/app/$1',
  },
  transformIgnorePatterns: expo.transformIgnorePatterns.map((pattern) =>
    pattern.replace('(?!(', `(?!(${compiled}|`),
  ),
};

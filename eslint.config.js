const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

// Which folders a folder may not import: data flows server → client → sync → database → screen.
const forbidden = {
  platform: ['lib', 'i18n', 'ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  lib: ['ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  i18n: ['ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  // Of the shell, the controls know only the theme and the window.
  ui: ['client', 'database', 'sync', 'screens', 'share', 'shell/store', 'shell/navigation', 'shell/watchers'],
  client: ['database', 'sync', 'ui', 'screens', 'share'],
  database: ['client', 'sync', 'ui', 'screens', 'share'],
  sync: ['ui', 'screens', 'share'],
};

const layers = Object.entries(forbidden).map(([folder, others]) => ({
  files: [`app/${folder}/**`],
  rules: {
    'no-restricted-imports': [
      'error',
      { patterns: [{ group: others.flatMap((name) => [`@/${name}`, `@/${name}/**`]) }] },
    ],
  },
}));

module.exports = defineConfig([
  { ignores: ['**/*.json', 'dist', '.cache', '.expo', 'android', 'ios'] },
  expo,
  { rules: { 'import/no-named-as-default': 'off' } },
  // Mocks and pictures are required, not imported.
  {
    files: ['app/**', 'jest.setup.ts', '**/*.js'],
    rules: { '@typescript-eslint/no-require-imports': 'off' },
  },
  // A fixture's "use" is no hook, and one without needs takes an empty record.
  { files: ['e2e/**'], rules: { 'react-hooks/rules-of-hooks': 'off', 'no-empty-pattern': 'off' } },
  // Has to run on a Node.js that is too old for the rest.
  { files: ['scripts/checkNode.js'], rules: { 'no-var': 'off' } },
  ...layers,
]);

const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

// Which folders a folder may not import: data flows server → client → sync → database → screen.
const forbidden = {
  platform: ['lib', 'i18n', 'ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  lib: ['i18n', 'ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  i18n: ['ui', 'client', 'database', 'sync', 'screens', 'shell', 'share'],
  ui: ['client', 'database', 'sync', 'screens', 'share'],
  client: ['database', 'sync', 'ui', 'screens', 'share'],
  database: ['client', 'sync', 'ui', 'screens', 'share'],
  sync: ['ui', 'screens', 'share'],
};

module.exports = defineConfig([
  expo,
  { ignores: ['dist', '.cache', '.expo', 'android', 'ios'] },
  ...Object.entries(forbidden).map(([folder, others]) => ({
    files: [`app/${folder}/**`],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: [{ group: others.map((name) => `@/${name}/**`).concat(others.map((name) => `@/${name}`)) }] },
      ],
    },
  })),
]);

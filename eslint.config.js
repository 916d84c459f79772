const { defineConfig } = require('eslint/config');
const expo = require('eslint-config-expo/flat');

// What each folder may import besides itself: data flows server → client → sync → database → screen, and the ground
// doesn't know the roof. "shell" knows everybody.
const ground = ['platform', 'lib', 'i18n'];
const known = {
  // Names texts by their keys, but reads none.
  platform: ['i18n/tables'],
  lib: ground,
  i18n: ground,
  theme: ground,
  store: ground,
  navigation: [...ground, 'theme'],
  ui: [...ground, 'theme', 'static'],
  client: [...ground, 'store'],
  database: ground,
  sync: [...ground, 'store', 'navigation', 'client', 'database'],
  screens: [...ground, 'theme', 'store', 'navigation', 'ui', 'static', 'client', 'database', 'sync'],
};

const layers = Object.entries(known).map(([folder, others]) => ({
  files: [`app/${folder}/**`],
  ignores: ['**/test*.ts*', '**/*.test.ts*'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            regex: `^@/(?!(${[folder, ...others].join('|')})(/|$))`,
            message: `"${folder}" stands below it: see eslint.config.js.`,
          },
        ],
      },
    ],
  },
}));

module.exports = defineConfig([
  { ignores: ['**/*.json', 'dist', '.cache', '.expo', 'android', 'ios'] },
  expo,
  {
    rules: {
      'import/no-named-as-default': 'off',
      // The compiler finds these too, and faster.
      'import/namespace': 'off',
      // `eslint --fix` sorts them. It moves nothing past an import that is there only for what it does.
      'import/order': [
        'error',
        {
          groups: ['builtin', 'external', 'internal', 'parent', ['sibling', 'index']],
          pathGroups: [
            // Its mocks count only for what is imported after it.
            { pattern: '{..,@/sync}/testSession', group: 'builtin', position: 'before' },
            { pattern: '@/**', group: 'internal' },
          ],
          pathGroupsExcludedImportTypes: [],
          alphabetize: { order: 'asc', caseInsensitive: true },
        },
      ],
    },
  },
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

/** Jest runs CommonJS modules, in which Node.js refuses `import()`. */
const requireInPlaceOfImport = ({ template }) => ({
  visitor: {
    Import({ parentPath: call }) {
      call.replaceWith(
        template.expression.ast`Promise.resolve().then(() => require(${call.node.arguments[0]}))`,
      );
    },
  },
});

module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  const isTest = api.env('test');
  // What lets functions run on a phone's other thread. A browser has one thread, and tests have stand-ins.
  const worklets = !isWeb && !isTest;
  return {
    presets: [['babel-preset-expo', { worklets, reanimated: worklets }]],
    plugins: [
      isTest && requireInPlaceOfImport,
      // Without the copies of functions for the other thread, which are dead weight here.
      isWeb && [
        'react-native-worklets/plugin',
        { omitNativeOnlyData: true, substituteWebPlatformChecks: true },
      ],
    ].filter(Boolean),
  };
};

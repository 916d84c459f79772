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
  return {
    presets: [['babel-preset-expo', { web: { worklets: false, reanimated: false } }]],
    // The browser has one thread only: the copies of functions that phones send to another one are dead weight there.
    plugins: isWeb
      ? [['react-native-worklets/plugin', { omitNativeOnlyData: true, substituteWebPlatformChecks: true }]]
      : [],
    env: { test: { plugins: [requireInPlaceOfImport] } },
  };
};

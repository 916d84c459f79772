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

/**
 * While newly loaded rows are measured, the list puts the reader's place right again and again, but gives up when nothing
 * happened for 300 ms. A slow machine takes longer from one row to the next, and the place was lost.
 */
const holdPlaceLonger = ({ types }) => ({
  visitor: {
    Program(program, { filename }) {
      if (!/@legendapp[\\/]list[\\/].*react-native/.test(filename)) return;
      const limit = program.scope.getBinding('MVCP_ANCHOR_LOCK_TTL_MS');
      if (!limit) throw program.buildCodeFrameError('The list no longer has the limit that is changed here');
      limit.path.get('init').replaceWith(types.numericLiteral(5000));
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
      holdPlaceLonger,
      isTest && requireInPlaceOfImport,
      // Without the copies of functions for the other thread, which are dead weight here.
      isWeb && [
        'react-native-worklets/plugin',
        { omitNativeOnlyData: true, substituteWebPlatformChecks: true },
      ],
    ].filter(Boolean),
  };
};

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
  api.cache(true);
  return { presets: ['babel-preset-expo'], env: { test: { plugins: [requireInPlaceOfImport] } } };
};

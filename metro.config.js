const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite engine is loaded as a file beside the bundle.
config.resolver.assetExts.push('wasm');

const resolveRequest = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  // The gesture library's former way to hear a browser's gestures, which nothing turns on.
  if (platform === 'web' && name.includes('/web_hammer/')) return { type: 'empty' };
  return (resolveRequest ?? context.resolveRequest)(
    context,
    // The phone's cryptography module expects a native Buffer.
    platform !== 'web' && name === 'buffer'
      ? '@craftzdog/react-native-buffer'
      : name
          // The database library takes in all of rxjs by one entrance, by its other one only the tenth that it uses.
          .replace(/__wmelonRxShim$/, '__wmelonRxShimESM2015')
          .replace('rxjs/dist/esm5/', 'rxjs/')
          // The markdown parser only decodes.
          .replace(/^entities$/, 'entities/decode'),
    platform,
  );
};

module.exports = config;

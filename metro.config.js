const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite engine is loaded as a file beside the bundle.
config.resolver.assetExts.push('wasm');

// The database library takes in all of rxjs by one entrance, by its other one only the tenth that it uses.
const resolveRequest = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  (resolveRequest ?? context.resolveRequest)(
    context,
    // The phone's cryptography module expects a native Buffer.
    platform !== 'web' && name === 'buffer'
      ? '@craftzdog/react-native-buffer'
      : name.replace(/__wmelonRxShim$/, '__wmelonRxShimESM2015').replace('rxjs/dist/esm5/', 'rxjs/'),
    platform,
  );

module.exports = config;

const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite engine is loaded as a file beside the bundle.
config.resolver.assetExts.push('wasm');

// The phone's cryptography module expects a native Buffer.
const resolveRequest = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  (resolveRequest ?? context.resolveRequest)(
    context,
    platform !== 'web' && name === 'buffer' ? '@craftzdog/react-native-buffer' : name,
    platform,
  );

module.exports = config;

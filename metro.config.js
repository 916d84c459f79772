const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite engine is loaded as a file beside the bundle.
config.resolver.assetExts.push('wasm');

// A phone runs each module at its first use, and so only those of its first screen before that shows.
config.transformer.getTransformOptions = async (_entries, { platform }) => ({
  transform: { experimentalImportSupport: true, inlineRequires: platform !== 'web' },
});

/** What libraries list among their parts and nothing here uses, which a browser would have to download all the same. */
const UNUSED = [
  {
    listedIn: /[\\/]layoutReanimation[\\/](defaultAnimations[\\/]index|web[\\/]config)\.js$/,
    names: /^\.\/(animation\/)?(Bounce|Flip|Lightspeed|Pinwheel|Roll|Rotate|Slide|Stretch|Zoom)\./,
  },
  {
    listedIn: /[\\/]react-native-gesture-handler[\\/]lib[\\/]module[\\/]index\.js$/,
    names:
      /^\.\/components\/(DrawerLayout|Gesture(Buttons|Components)|Pressable|Swipeable|Text|touchables)\b/,
  },
  {
    listedIn: /[\\/]react-native-reanimated[\\/]lib[\\/]module[\\/]Animated\.js$/,
    names: /\/component\/FlatList\b/,
  },
  {
    listedIn: /[\\/]react-native-web[\\/]dist[\\/]vendor[\\/]react-native[\\/]Animated[\\/]Animated\.js$/,
    names: /\/Animated(Flat|Section)List$/,
  },
  // It takes in all of react-native-web to tell of its animations, for which nobody waits.
  {
    listedIn: /[\\/]@react-navigation[\\/]stack[\\/]lib[\\/]module[\\/]views[\\/]Stack[\\/]Card\.js$/,
    names: /\/InteractionManager$/,
  },
];

const resolveRequest = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) => {
  // The gesture library's former way to hear a browser's gestures, which nothing turns on.
  if (platform === 'web' && name.includes('/web_hammer/')) return { type: 'empty' };
  if (platform === 'web') {
    const isUnused = UNUSED.some(
      ({ listedIn, names }) => names.test(name) && listedIn.test(context.originModulePath),
    );
    if (isUnused) return { type: 'empty' };
    // It asks only whether a view is such a list, which the first screens don't have.
    if (/\bFlatList$/.test(name) && /[\\/]findNodeHandle\.web\.js$/.test(context.originModulePath))
      return context.resolveRequest(context, 'react-native-web/dist/modules/UnimplementedView', platform);
    // Only during development does the animation library compare its version with its helper's.
    if (!context.dev && /^semver\/(functions\/satisfies|ranges\/outside)$/.test(name))
      return { type: 'empty' };
    // By its usual entrance it would come a second time, beside the half that its effects bring.
    if (name === 'redux-saga')
      return {
        type: 'sourceFile',
        filePath: `${__dirname}/node_modules/@redux-saga/core/dist/redux-saga-core.esm.js`,
      };
    // The browser knows the names of characters itself.
    if (name === 'entities') return { type: 'sourceFile', filePath: `${__dirname}/app/lib/entities.web.ts` };
  }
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

// What the settings have been put into is kept too, and is no other build's.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

module.exports = config;

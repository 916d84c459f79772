const path = require('node:path');

const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite engine is loaded as a file beside the bundle.
config.resolver.assetExts.push('wasm');

// A phone runs each module at its first use, and so only those of its first screen before that shows.
config.transformer.getTransformOptions = async (_entries, { platform }) => ({
  transform: { experimentalImportSupport: true, inlineRequires: platform !== 'web' },
});

/**
 * What libraries take in and nothing here uses, which a browser would have to download all the same: modules, or whole
 * folders of them.
 */
const UNUSED = Object.entries({
  'react-native-reanimated/lib/module': [
    // Made for a phone's other thread.
    'layoutReanimation/animationsManager PropsRegistryGarbageCollector css/native',
    // Styles written as in a style sheet.
    'css/index css/utils/equality css/utils/parsers css/utils/path css/utils/props',
    'common/style common/web/style',
    // How views come, go and move, but for fading.
    ...['Bounce', 'Flip', 'Lightspeed', 'Pinwheel', 'Roll', 'Rotate', 'Slide', 'Stretch', 'Zoom'].map(
      (name) => `layoutReanimation/defaultAnimations/${name} layoutReanimation/web/animation/${name}`,
    ),
    'layoutReanimation/defaultTransitions layoutReanimation/web/transition screenTransition',
    'layoutReanimation/SharedTransition component/SharedTransitionBoundary',
    'animation/clamp animation/decay animation/styleAnimation interpolateColor',
    'hook/useAnimatedKeyboard hook/useAnimatedScrollHandler hook/useAnimatedSensor',
    'hook/useComposedEventHandler hook/useFrameCallback hook/useScrollOffset hook/useTimestamp',
    'component/FlatList component/PerformanceMonitor component/ReducedMotionConfig',
    'jestUtils PropAdapters',
  ],
  'react-native-gesture-handler/lib/module': [
    'components/DrawerLayout components/GestureButtons components/GestureComponents',
    'components/Pressable components/Swipeable components/Text components/touchables',
    'components/gestureHandlerRootHOC handlers/createNativeWrapper',
    'web/handlers/FlingGestureHandler web/handlers/HoverGestureHandler',
    'web/handlers/ManualGestureHandler web/handlers/RotationGestureHandler',
    // The former way to hear gestures, which nothing turns on.
    'web_hammer',
  ],
  'react-native-web/dist/vendor/react-native/Animated/components': ['AnimatedFlatList AnimatedSectionList'],
  'react-native-screens/lib/module/components': [
    'ScreenContentWrapper ScreenFooter ScreenStack ScreenStackHeaderConfig ScreenStackItem SearchBar tabs',
  ],
  // The app draws its own bar of tabs, and what a drawer holds.
  '@react-navigation/bottom-tabs/lib/module/views': ['BottomTabItem'],
  '@react-navigation/drawer/lib/module/views': [
    'DrawerContent DrawerContentScrollView DrawerItem DrawerItemList DrawerToggleButton',
  ],
  '@react-navigation/elements/lib/module': ['Badge Button Header/HeaderSearchBar'],
  // Reads addresses that name a screen.
  '@react-navigation/core/lib/module': ['getStateFromPath'],
  'expo-crypto/build': ['aes'],
  'expo-image/src/utils': ['thumbhash'],
}).flatMap(([folder, lines]) => lines.flatMap((line) => line.split(' ').map((name) => `${folder}/${name}`)));

/** What browsers get in the place of a library, or of a part of it: a file in `app/lib/standIns`. */
const STAND_INS = {
  color: 'color',
  entities: 'entities',
  'uc.micro': 'signs',
  // The markdown parser's search for addresses, which is turned off: the chat has rules of its own.
  'linkify-it': 'nothing',
  // During development it would complain of styles that work, and take them away.
  'react-native-web/dist/exports/StyleSheet/validate': 'nothing',
  'react-native-reanimated/lib/module/css/platform': 'nothing',
  'react-native-reanimated/lib/module/css/svg/index': 'nothing',
  // Makes the former components for gestures, of which only the lists of their properties are asked for.
  'react-native-gesture-handler/lib/module/handlers/createHandler': 'nothing',
};

const withoutEnding = (file) => file.replace(/(\.web)?\.[jt]sx?$/, '');

/** Where a module is asked for, and which one: each with its library's name, and without what its file ends in. */
function nameModules({ originModulePath }, name) {
  const origin = withoutEnding(originModulePath.replaceAll('\\', '/').replace(/^.*\/node_modules\//, ''));
  const isNear = name.startsWith('.');
  return [origin, withoutEnding(isNear ? path.posix.join(path.posix.dirname(origin), name) : name)];
}

/** Answers nothing where a browser gets what everybody gets. */
function resolveForBrowser(context, name) {
  const [origin, wanted] = nameModules(context, name);
  if (UNUSED.some((unused) => wanted === unused || wanted.startsWith(`${unused}/`))) return { type: 'empty' };
  // Only during development does the animation library compare its version with its helper's.
  if (!context.dev && wanted.endsWith('/platform-specific/workletsVersion')) return { type: 'empty' };
  // For what is handed out bit by bit over time, as the database never does.
  if (origin.startsWith('rxjs/') && name === 'tslib') return { type: 'empty' };
  // It takes in all of react-native-web to tell of its animations, for which nobody waits.
  if (origin.endsWith('/views/Stack/Card') && name.endsWith('/InteractionManager')) return { type: 'empty' };
  // It asks only whether a view is such a list, which the first screens don't have.
  if (origin.endsWith('/findNodeHandle') && /\bFlatList$/.test(name))
    return context.resolveRequest(context, 'react-native-web/dist/modules/UnimplementedView', 'web');

  const file = Object.hasOwn(STAND_INS, wanted)
    ? `app/lib/standIns/${STAND_INS[wanted]}.ts`
    : // By its usual entrance it would come a second time, beside the half that its effects bring.
      name === 'redux-saga'
      ? 'node_modules/@redux-saga/core/dist/redux-saga-core.esm.js'
      : // Browsers need no translation of it for those of former days.
        name.startsWith('rxjs/dist/esm5/')
        ? `node_modules/${name.replace('esm5', 'esm')}.js`
        : undefined;
  return file && { type: 'sourceFile', filePath: path.join(__dirname, file) };
}

const resolveRequest = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  (platform === 'web' && resolveForBrowser(context, name)) ||
  (resolveRequest ?? context.resolveRequest)(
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

// What the settings have been put into is kept too, and is no other build's.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, settings.sort()]);

module.exports = config;

const { existsSync, readFileSync, writeFileSync } = require('node:fs');
const path = require('node:path');

const IS_LIVE = 'itemProvider.canLoadObject(ofClass: PHLivePhoto.self)';
const WANTS_LIVE = 'options.mediaTypes.contains(.livePhotos)';
const COPIES_ORIGINAL = 'options.videoExportPreset == .passthrough, hasPhotoLibraryReadAccess,';
// Of an app with scenes the system may tell none. The next major versions ask for the window in the same way.
const NO_WINDOW = 'UIApplication.shared.keyWindow';
const WINDOW = 'SceneGeometry.keyWindow()';

/** What stands in the libraries' sources, once each, and what is to stand there. */
const PATCHES = {
  'expo-image-picker/ios/MediaHandler.swift': [
    // iOS 27.1 ends the app as soon as a chosen picture is asked whether it is a live photo. The app wants none of those.
    [`${IS_LIVE} && ${WANTS_LIVE}`, `${WANTS_LIVE} && ${IS_LIVE}`],
    // An original may lie in iCloud only, and most browsers can't show it. The system brings and converts it, if let.
    [`if ${COPIES_ORIGINAL}`, `if options.preferredAssetRepresentationMode == .current, ${COPIES_ORIGINAL}`],
  ],
  // Without a window, neither the camera nor any picker opens, no page in the app does, and Apple's sign-in ends the app.
  'expo-modules-core/ios/Utilities/Utilities.swift': [
    [`var controller = ${NO_WINDOW}?`, `var controller = ${WINDOW}?`],
  ],
  'expo-web-browser/ios/WebBrowserSession.swift': [
    [`var currentViewController = ${NO_WINDOW}?`, `var currentViewController = ${WINDOW}?`],
  ],
  'expo-apple-authentication/ios/AppleAuthenticationRequest.swift': [
    [`guard let window = ${NO_WINDOW} else`, `guard let window = ${WINDOW} else`],
  ],
  // Android may replace the app's activity while the script goes on. Camera and pickers ended with the first one: what was
  // being chosen never came, and none opened again. They ask for the current one anyhow, so only its state goes.
  'expo-modules-core/android/src/main/java/expo/modules/kotlin/activityresult/AppContextActivityResultRegistry.kt':
    [['unregister(key)', 'keyToLifecycleContainers -= key']],
};

/** Where a library holds what was built of its sources, if anything. */
const BUILT = { ios: 'prebuilds', android: 'local-maven-repo' };

const { autolinking } = require('../../package.json').expo;

/** The libraries' sources as they are to be. Fails where they no longer hold what is to change, or aren't built. */
function findPatched() {
  return Object.entries(PATCHES).map(([source, changes]) => {
    const [name, ...parts] = source.split('/');
    const folder = path.dirname(require.resolve(`${name}/package.json`));
    const [platform] = parts;
    const isBuilt = existsSync(path.join(folder, BUILT[platform]));
    if (isBuilt && !autolinking[platform]?.buildFromSource?.includes(name)) {
      throw new Error(`${name} comes built for ${platform}: name it in "buildFromSource" in package.json`);
    }
    const file = path.join(folder, ...parts);
    const patched = changes.reduce(
      (text, [before, after]) => {
        if (text.includes(after)) return text;
        if (text.split(before).length !== 2) throw new Error(`${source} no longer holds once: ${before}`);
        return text.replace(before, after);
      },
      readFileSync(file, 'utf8'),
    );
    return { file, patched };
  });
}

module.exports = { findPatched };

if (require.main === module) {
  for (const { file, patched } of findPatched()) {
    // Each build for Android comes by, maybe while one for iOS reads them.
    if (readFileSync(file, 'utf8') !== patched) writeFileSync(file, patched);
  }
}

const { withAppDelegate } = require('expo/config-plugins');

const START = '    let delegate = ReactNativeDelegate()\n';

/** Has iOS keep no answers of the chat server, which would still be there after a logout. Pictures have a cache of their own. */
module.exports = function withoutResponseCache(config) {
  return withAppDelegate(config, (mod) => {
    const source = mod.modResults.contents;
    if (source.split(START).length !== 2)
      throw new Error(`The native template no longer holds once: ${START}`);
    mod.modResults.contents = source.replace(
      START,
      `    URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)\n${START}`,
    );
    return mod;
  });
};

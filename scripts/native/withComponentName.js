const { withAppDelegate, withMainActivity } = require('expo/config-plugins');

/** Has the native projects start the component that the app registers, in place of the template's "main". */
module.exports = function withComponentName(config, name) {
  const rename = (before, after) => (mod) => {
    const source = mod.modResults.contents;
    if (!source.includes(before)) throw new Error(`The native template no longer holds: ${before}`);
    mod.modResults.contents = source.replace(before, after);
    return mod;
  };
  config = withMainActivity(config, rename('String = "main"', `String = "${name}"`));
  // Where the system's scenes start the app, it is asked for the name.
  const window = '  var window: UIWindow?\n';
  return withAppDelegate(
    config,
    rename(`${window}\n`, `${window}  var reactNativeFactoryModuleName: String { "${name}" }\n\n`),
  );
};

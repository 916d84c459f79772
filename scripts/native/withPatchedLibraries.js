const { withPodfile, withSettingsGradle } = require('expo/config-plugins');

const { findPatched } = require('./patchLibraries');

const IOS_PATCH = `
unless system('node', File.join(__dir__, '../scripts/native/patchLibraries.js'))
  raise 'The libraries for iOS could not be patched'
end
`;

const ANDROID_PATCH = `
def patching = providers.exec {
  workingDir(rootDir)
  commandLine("node", "../scripts/native/patchLibraries.js")
  ignoreExitValue = true
}
if (patching.result.get().exitValue != 0) {
  throw new GradleException("The libraries for Android could not be patched: \${patching.standardError.asText.get()}")
}
`;

/**
 * Mends the libraries as they are installed into the project for iOS, and before each build for Android. npm does so too,
 * since an iOS project that exists already builds them as npm left them; but some let npm run no scripts.
 */
module.exports = function withPatchedLibraries(config) {
  // Better now than there.
  findPatched();
  const append = (patch) => (mod) => {
    if (!mod.modResults.contents.includes(patch)) mod.modResults.contents += patch;
    return mod;
  };
  return withSettingsGradle(withPodfile(config, append(IOS_PATCH)), append(ANDROID_PATCH));
};

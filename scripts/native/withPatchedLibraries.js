const { withPodfile } = require('expo/config-plugins');

const { findPatched } = require('./patchLibraries');

const PATCH = `
unless system('node', File.join(__dir__, '../scripts/native/patchLibraries.js'))
  raise 'The libraries for iOS could not be patched'
end
`;

/**
 * Mends the libraries for iOS as they are installed into the project. npm does so too, since a project that exists already
 * builds them as npm left them; but some let npm run no scripts.
 */
module.exports = function withPatchedLibraries(config) {
  // Better now than there.
  findPatched();
  return withPodfile(config, (mod) => {
    if (!mod.modResults.contents.includes(PATCH)) mod.modResults.contents += PATCH;
    return mod;
  });
};

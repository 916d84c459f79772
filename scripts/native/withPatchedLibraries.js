const { withPodfile } = require('expo/config-plugins');

const { findPatched } = require('./patchLibraries');

const PATCH = `
unless system('node', File.join(__dir__, '../scripts/native/patchLibraries.js'))
  raise 'The libraries for iOS could not be patched'
end
`;

/** Mends the libraries for iOS whenever they are installed into the project. */
module.exports = function withPatchedLibraries(config) {
  // Better now than there.
  findPatched();
  return withPodfile(config, (mod) => {
    if (!mod.modResults.contents.includes(PATCH)) mod.modResults.contents += PATCH;
    return mod;
  });
};

const { readFileSync } = require('node:fs');
const { withPodfile } = require('expo/config-plugins');

const SOURCE = 'expo-image-picker/ios/MediaHandler.swift';
const ASKED = 'itemProvider.canLoadObject(ofClass: PHLivePhoto.self)';
const WANTED = 'options.mediaTypes.contains(.livePhotos)';

/**
 * iOS 27.1 ends the app as soon as a chosen picture is asked whether it is a live photo. The app wants none of those, so
 * the picker is to look at that first. Its next major version asks otherwise, and needs this no more.
 */
module.exports = function withPhotoPicker(config) {
  return withPodfile(config, (mod) => {
    if (!readFileSync(require.resolve(SOURCE), 'utf8').includes(`${ASKED} && ${WANTED}`)) {
      throw new Error(`${SOURCE} no longer asks for live photos first`);
    }
    mod.modResults.contents += `
picker = \`node --print "require.resolve('${SOURCE}')"\`.strip
File.binwrite(picker, File.binread(picker).sub('${ASKED} && ${WANTED}', '${WANTED} && ${ASKED}'))
`;
    return mod;
  });
};

const { withMainApplication } = require('expo/config-plugins');

const CHANGES = [
  ['import android.app.Application\n', 'import app.halvora.lostconnections.Connections\n'],
  ['    loadReactNative(this)\n', '    Connections.watch(this)\n'],
];

/** Lets Android's calls leave the connections that died in a hole in the line: see `modules/lost-connections`. */
module.exports = function withWatchedConnections(config) {
  return withMainApplication(config, (mod) => {
    for (const [place, line] of CHANGES) {
      const { contents } = mod.modResults;
      if (contents.split(place).length !== 2)
        throw new Error(`The native template no longer holds once: ${place}`);
      mod.modResults.contents = contents.replace(place, `${line}${place}`);
    }
    return mod;
  });
};

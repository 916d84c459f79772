const { withAppBuildGradle } = require('expo/config-plugins');

// By the sources alone, an app built for one server would keep its script when it is built for the next.
const INPUT = `
tasks.matching { it.name ==~ /createBundle\\w+JsAndAssets/ }.configureEach {
    inputs.property("settings", project.providers.environmentVariablesPrefixedBy("EXPO_PUBLIC_"))
}
`;

/** Has Gradle make the app's script anew when the settings of the build have changed. */
module.exports = function withBuildSettings(config) {
  return withAppBuildGradle(config, (mod) => {
    if (!mod.modResults.contents.includes(INPUT)) mod.modResults.contents += INPUT;
    return mod;
  });
};

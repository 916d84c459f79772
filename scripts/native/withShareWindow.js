const { mkdirSync, readFileSync, writeFileSync } = require('node:fs');
const path = require('node:path');
const {
  AndroidConfig,
  IOSConfig,
  withAndroidManifest,
  withDangerousMod,
  withEntitlementsPlist,
  withFinalizedMod,
  withPodfile,
  withXcodeProject,
} = require('expo/config-plugins');

const TARGET = 'HalvoraShare';
const ACTIVITY = '.ShareActivity';

const read = (file, values) =>
  readFileSync(require.resolve(`./share/${file}`), 'utf8').replace(/__(\w+)__/g, (_, name) => values[name]);

/** A further screen of the system's, which runs the app's code in a runtime of its own. */
function withAndroidWindow(config, component) {
  config = withDangerousMod(config, [
    'android',
    (mod) => {
      const name = AndroidConfig.Package.getPackage(mod);
      const folder = path.join(mod.modRequest.platformProjectRoot, 'app/src/main/java', ...name.split('.'));
      const source = read('ShareActivity.kt', { PACKAGE: name, COMPONENT: component });
      writeFileSync(path.join(folder, 'ShareActivity.kt'), source);
      return mod;
    },
  ]);
  return withAndroidManifest(config, (mod) => {
    const app = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    const main = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
    const accept = (action) => ({
      action: [{ $: { 'android:name': `android.intent.action.${action}` } }],
      category: [{ $: { 'android:name': 'android.intent.category.DEFAULT' } }],
      data: [{ $: { 'android:mimeType': '*/*' } }],
    });
    app.activity = app.activity.filter((each) => each.$['android:name'] !== ACTIVITY);
    app.activity.push({
      $: {
        'android:name': ACTIVITY,
        'android:configChanges': main.$['android:configChanges'],
        'android:windowSoftInputMode': 'adjustResize',
        'android:theme': '@style/AppTheme',
        'android:exported': 'true',
      },
      'intent-filter': [accept('SEND'), accept('SEND_MULTIPLE')],
    });
    return mod;
  });
}

/** What the system shows when the app asks for a permission, as its settings have it. */
function readPurposes(projectRoot) {
  const settings = readFileSync(IOSConfig.Paths.getInfoPlistPath(projectRoot), 'utf8');
  return settings.match(/<key>NS\w+UsageDescription<\/key>\s*<string>[^<]*<\/string>/g).join('\n    ');
}

/** Has a target take along files that the app has among its resources. */
function shareResources(project, target, names) {
  for (const { fileRef, fileRef_comment: basename } of Object.values(project.pbxBuildFileSection())) {
    if (!names.includes(basename)) continue;
    const file = { uuid: project.generateUuid(), fileRef, basename, group: 'Resources', target };
    project.addToPbxBuildFileSection(file);
    project.addToPbxResourcesBuildPhase(file);
  }
}

/** An extension, which is a process of its own. It reaches the app's files and secrets by the group of both. */
function withIosWindow(config, component, group) {
  const entitlement = 'com.apple.security.application-groups';
  config = withEntitlementsPlist(config, (mod) => {
    const groups = mod.modResults[entitlement] ?? [];
    mod.modResults[entitlement] = [...new Set([...groups, group])];
    return mod;
  });

  // Once the app's own settings are complete, which tell the purposes.
  config = withFinalizedMod(config, [
    'ios',
    (mod) => {
      const folder = path.join(mod.modRequest.platformProjectRoot, TARGET);
      mkdirSync(folder, { recursive: true });
      const { name: NAME, version: VERSION, ios } = mod;
      const PURPOSES = readPurposes(mod.modRequest.projectRoot);
      const BUILD = ios?.buildNumber ?? '1';
      const values = { COMPONENT: component, GROUP: group, NAME, VERSION, BUILD, PURPOSES };
      const write = (name, source) => writeFileSync(path.join(folder, name), read(source, values));
      write('ShareViewController.swift', 'ShareViewController.swift');
      write(`${TARGET}-Info.plist`, 'Info.plist');
      write(`${TARGET}.entitlements`, 'entitlements.plist');
      return mod;
    },
  ]);

  config = withXcodeProject(config, (mod) => {
    const project = mod.modResults;
    if (project.pbxTargetByName(TARGET)) return mod;
    // Without these lists the app would not wait for its extension.
    project.hash.project.objects.PBXTargetDependency ??= {};
    project.hash.project.objects.PBXContainerItemProxy ??= {};
    const target = project.addTarget(TARGET, 'app_extension', TARGET, `${mod.ios.bundleIdentifier}.share`);
    project.addBuildPhase([], 'PBXSourcesBuildPhase', 'Sources', target.uuid);
    project.addBuildPhase([], 'PBXFrameworksBuildPhase', 'Frameworks', target.uuid);
    project.addBuildPhase([], 'PBXResourcesBuildPhase', 'Resources', target.uuid);
    const files = project.addPbxGroup([], TARGET, TARGET);
    project.addToPbxGroup(files.uuid, project.getFirstProject().firstProject.mainGroup);
    project.addSourceFile('ShareViewController.swift', { target: target.uuid }, files.uuid);
    // It is made of the same libraries, so it has the same to declare.
    shareResources(project, target.uuid, ['PrivacyInfo.xcprivacy', 'InfoPlist.strings']);

    const configurations = project.pbxXCBuildConfigurationSection();
    const ofApp = Object.values(configurations).find(
      (each) => each.buildSettings?.INFOPLIST_FILE,
    ).buildSettings;
    for (const { buildSettings } of Object.values(configurations)) {
      if (buildSettings?.PRODUCT_NAME !== `"${TARGET}"`) continue;
      Object.assign(buildSettings, {
        // What the app is made of uses calls that an extension has no use for.
        APPLICATION_EXTENSION_API_ONLY: 'NO',
        CODE_SIGN_ENTITLEMENTS: `${TARGET}/${TARGET}.entitlements`,
        IPHONEOS_DEPLOYMENT_TARGET: ofApp.IPHONEOS_DEPLOYMENT_TARGET,
        SWIFT_VERSION: ofApp.SWIFT_VERSION,
        TARGETED_DEVICE_FAMILY: '"1,2"',
      });
    }
    return mod;
  });

  return withPodfile(config, (mod) => {
    const { contents } = mod.modResults;
    if (contents.includes(`target '${TARGET}'`)) return mod;
    const [, libraries] = /^target '[^']+' do\n([^]*?)\n\s*post_install/m.exec(contents) ?? [];
    if (!libraries) throw new Error('The native template has no longer one target with its libraries');
    // Libraries that an extension shares are otherwise built without the calls that only an app may make.
    const complete = contents.replace(
      /^ *post_install do \|installer\|\n/m,
      `$&    installer.pods_project.targets.each do |target|
      target.build_configurations.each { |each| each.build_settings['APPLICATION_EXTENSION_API_ONLY'] = 'NO' }
    end

`,
    );
    mod.modResults.contents = `${complete.trimEnd()}\n\ntarget '${TARGET}' do\n${libraries.trimEnd()}\nend\n`;
    return mod;
  });
}

/** Has the phones' systems offer the app where others share something. */
module.exports = function withShareWindow(config, { component, group }) {
  return withIosWindow(withAndroidWindow(config, component), component, group);
};

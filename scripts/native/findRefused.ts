/*
 * Compares what the linked iOS libraries use with what a generated iOS project declares.
 * Autolinking names the library folders; their sources are searched for protected classes and
 * their privacy manifests for reasons. Each native target is then checked for the matching
 * Info.plist keys and a bundled manifest, and the app's own manifest for the reasons. The project
 * must have been generated already, as its files are read from disk.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { IOSConfig } from 'expo/config-plugins';

import { listFiles } from '../../phones/signatures/files';

/** A binary that refers to one of these must tell the user what for, whether or not it is ever called. */
const PROTECTED: Record<string, RegExp> = {
  NSAppleMusicUsageDescription: /\bMPMedia(Library|Query)\b/,
  NSBluetoothAlwaysUsageDescription: /\bCB(Central|Peripheral)Manager\b/,
  NSCalendarsUsageDescription: /\bEKEventStore\b/,
  NSCameraUsageDescription: /\bAVCaptureDevice\b/,
  NSContactsUsageDescription: /\bCNContactStore\b/,
  NSFaceIDUsageDescription: /\bLAContext\b/,
  NSLocationWhenInUseUsageDescription: /\bCLLocationManager\b/,
  NSMicrophoneUsageDescription: /\bAVAudioRecorder\b/,
  NSMotionUsageDescription: /\bCM(Altimeter|Motion(Activity)?Manager|Pedometer)\b/,
  NSPhotoLibraryAddUsageDescription: /\bPHPhotoLibrary\b/,
  NSPhotoLibraryUsageDescription: /\bPHPhotoLibrary\b/,
  NSSpeechRecognitionUsageDescription: /\bSFSpeechRecognizer\b/,
  NSUserTrackingUsageDescription: /\bATTrackingManager\b/,
};

const MANIFEST = 'PrivacyInfo.xcprivacy';

/** Where the sources lie that iOS apps of the project are made of. */
function findLibraries(project: string): string[] {
  const ask = (command: string) =>
    JSON.parse(
      execFileSync('npx', ['expo-modules-autolinking', command, '--platform', 'ios', '--json'], {
        cwd: project,
        encoding: 'utf8',
      }),
    );
  const { reactNativePath, dependencies } = ask('react-native-config');
  const others: { platforms: { ios: { podspecPath: string } } }[] = Object.values(dependencies);
  const modules: { pods: { podspecDir: string }[] }[] = ask('resolve').modules;
  // A podspecPath names a file, so its folder is taken; a podspecDir is a folder already. A
  // library named twice does no harm, since the findings are reduced to distinct ones.
  return [
    reactNativePath,
    ...others.map(({ platforms }) => path.dirname(platforms.ios.podspecPath)),
    ...modules.flatMap(({ pods }) => pods.map(({ podspecDir }) => podspecDir)),
  ];
}

const read = (file: string) => readFileSync(file, 'utf8');

/** Each reason belongs to one kind of call, so it stands for that too. */
const readReasons = (manifest: string): string[] => read(manifest).match(/\b[0-9A-F]{4}\.\d\b/g) ?? [];

/** What Apple's store would miss in the iOS project of this folder, by the app and by its extensions. */
export function findRefused(folder: string): string[] {
  const files = findLibraries(folder).flatMap((library) =>
    listFiles(library, (file) => /\.(mm?|swift|xcprivacy)$/.test(file)),
  );
  const manifests = files.filter((file) => file.endsWith(MANIFEST));
  // This is a search of plain text, so a class named only in a comment counts as used too.
  const sources = files.filter((file) => !file.endsWith(MANIFEST)).map(read);

  const declared = readReasons(path.join(IOSConfig.Paths.getSourceRoot(folder), MANIFEST));
  const reasons = new Set(manifests.flatMap(readReasons).filter((reason) => !declared.includes(reason)));
  // One class can call for two keys: a source with PHPhotoLibrary demands both photo library
  // entries.
  const purposes = Object.keys(PROTECTED).filter((key) =>
    sources.some((source) => PROTECTED[key]!.test(source)),
  );

  const project = IOSConfig.XcodeUtils.getPbxproj(folder);
  const lacking = IOSConfig.Target.getNativeTargets(project).flatMap(([id, target]) => {
    const name = IOSConfig.XcodeUtils.unquote(target.name);
    const { buildSettings } = IOSConfig.Target.getXCBuildConfigurationFromPbxproj(project, {
      targetName: name,
    })!;
    // INFOPLIST_FILE is relative to the ios folder and may stand in quotes in the project file.
    const settings = read(
      path.join(folder, 'ios', IOSConfig.XcodeUtils.unquote(buildSettings.INFOPLIST_FILE)),
    );
    // Only the key's presence is checked, not its text. The filter makes a new array for each
    // target, so pushing the manifest below leaves the purposes of the next target alone.
    const missing = purposes.filter((key) => !settings.includes(`<key>${key}</key>`));
    const resources: { comment: string }[] = project.pbxResourcesBuildPhaseObj(id).files;
    // Build files are known here by their comment, which begins with the file's name.
    if (!resources.some(({ comment }) => comment.startsWith(MANIFEST))) missing.push(MANIFEST);
    return missing.map((each) => `${name} lacks: ${each}`);
  });
  // Reasons are compared with the app's manifest alone, so each is listed once and not per target.
  return [...lacking, ...[...reasons].map((reason) => `${MANIFEST} lacks: ${reason}`)];
}

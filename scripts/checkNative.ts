/*
 * Checks that the config plugins still yield native projects that start the app. It has Expo
 * generate the projects twice in temporary folders, once with the plugins as listed and once
 * reversed, then searches the generated files for fixed strings and hands each folder to
 * findRefused for what the store demands. Whatever is lacking is printed and sets exit code 1.
 * Paths are relative, so it has to run from the repository's root.
 */
import { execFile } from 'node:child_process';
import { copyFileSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';

import { findRefused } from './native/findRefused';

/**
 * Set as the build's link address below, then expected in the entitlements and the Android
 * manifest.
 */
const LINK_HOST = 'links.example.com';

/** The one that the app registers: under another name the native side would start nothing. */
const [, COMPONENT] = /COMPONENT_NAME = '(\w+)'/.exec(readFileSync('app/index.ts', 'utf8'))!;

/** What starts the app, and what it is started with from outside. */
const EXPECTED = {
  'ios/Halvora/Info.plist': [
    '<key>UIApplicationSceneManifest</key>',
    '<string>EXExpoAppSceneDelegate</string>',
    '<string>zentrel</string>',
  ],
  'ios/Halvora/AppDelegate.swift': [
    'class AppDelegate: ExpoAppDelegate, ExpoReactNativeFactoryProvider {',
    `var reactNativeFactoryModuleName: String { "${COMPONENT}" }`,
    'URLCache.shared = URLCache(memoryCapacity: 0, diskCapacity: 0, directory: nil)',
  ],
  'ios/Halvora/Halvora.entitlements': [
    '<key>aps-environment</key>',
    `<string>applinks:${LINK_HOST}</string>`,
    '<string>group.app.halvora.chat</string>',
  ],
  'ios/Podfile': ["target 'HalvoraShare' do", 'scripts/native/patchLibraries.js'],
  'android/settings.gradle': ['scripts/native/patchLibraries.js'],
  'android/app/build.gradle': ['inputs.property("settings", '],
  'android/app/src/main/AndroidManifest.xml': [
    '<data android:scheme="zentrel"/>',
    `android:host="${LINK_HOST}"`,
    'android:name=".ShareActivity"',
    '<action android:name="android.intent.action.SEND_MULTIPLE"/>',
  ],
  'android/app/src/main/java/app/halvora/chat/MainActivity.kt': [
    `getMainComponentName(): String = "${COMPONENT}"`,
    'override fun onNewIntent(intent: Intent) {',
  ],
  'android/app/src/main/java/app/halvora/chat/MainApplication.kt': [
    'import app.halvora.lostconnections.Connections',
    'Connections.watch(this)\n    loadReactNative(this)',
  ],
};

/** Makes the native projects in a folder of their own, and answers what they lack. */
async function findMissing(order: (plugins: unknown[]) => unknown[]) {
  const folder = mkdtempSync(path.join(tmpdir(), 'native-'));
  try {
    const { expo } = JSON.parse(readFileSync('app.json', 'utf8'));
    const config = { expo: { ...expo, plugins: order(expo.plugins) } };
    writeFileSync(path.join(folder, 'app.json'), JSON.stringify(config));
    copyFileSync('package.json', path.join(folder, 'package.json'));
    for (const name of ['app', 'modules', 'node_modules', 'scripts']) {
      // The link targets must be absolute: a relative one would be resolved from the temporary
      // folder and lead nowhere.
      symlinkSync(path.resolve(name), path.join(folder, name));
    }
    // A failed prebuild rejects here, so a half-made project is not searched; the folder is
    // removed all the same.
    await promisify(execFile)('npx', ['expo', 'prebuild', '--no-install'], {
      cwd: folder,
      env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_PUBLIC_LINK_ADDRESS: LINK_HOST },
    });
    // Texts are matched literally, so a changed space or quote counts as lacking. A file that
    // wasn't generated at all throws instead of being listed.
    const lacking = Object.entries(EXPECTED).flatMap(([file, texts]) => {
      const source = readFileSync(path.join(folder, file), 'utf8');
      return texts.filter((text) => !source.includes(text)).map((text) => `${file} lacks: ${text}`);
    });
    return [...lacking, ...findRefused(folder)];
  } finally {
    // Removes the links themselves, not the folders they point to.
    rmSync(folder, { recursive: true });
  }
}

async function main() {
  // Plugins change the same files, and nobody who adds one should have to know their order.
  const orders = [(plugins: unknown[]) => plugins, (plugins: unknown[]) => plugins.toReversed()];
  const missing = (await Promise.all(orders.map(findMissing))).flat();
  // A text lacking under both orders is printed once, so the output doesn't tell which order lost
  // it.
  for (const each of new Set(missing)) console.error(each);
  if (missing.length) process.exitCode = 1;
  else console.log('The native projects hold what starts the app, and what the store asks for');
}

void main();

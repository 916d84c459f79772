/*
 * Sets up the proxy from which the app's script takes its native modules by name. Signatures of
 * the installed packages decide which methods a module has, and the answers of the system, the
 * packages and the feature flags decide what these return. `create` joins both at the first use of
 * a name, and `createMethod` checks the arguments of a call before it answers.
 */
import { readFileSync } from 'node:fs';

import { loadSignatures } from '../build';
import type { Aliases, Annotation, ModuleSignature } from '../signatures/reactNative';
import { findMismatch } from './findMismatch';
import { createPackageModules } from './packageModules';
import type { Foreign, Phone } from './phone';
import { refuseUndeclared } from './refuseUndeclared';
import { type Answers, createSystemModules } from './systemModules';

/** Declared for both systems, there on one or none. */
const MISSING = {
  android: [
    'AccessibilityManager',
    'ActionSheetManager',
    'AlertManager',
    'KeyboardObserver',
    'LinkingManager',
    'ModalManager',
    'PushNotificationManager',
    'SettingsManager',
    'NativeAnimatedTurboModule',
  ],
  ios: [
    'AccessibilityInfo',
    'DialogManagerAndroid',
    'HeadlessJsTaskSupport',
    'IntentAndroid',
    'PermissionsAndroid',
    'SoundManager',
    'ToastAndroid',
  ],
  both: [
    'FrameRateLogger',
    'ImageEditingManager',
    'JSCHeapCapture',
    'NativeViewTransitionCxx',
    'RedBox',
    'SampleTurboModule',
    'SegmentFetcher',
    'Timing',
    'UIManager',
  ],
};

const DEFAULTS: Record<string, unknown> = {
  BooleanTypeAnnotation: false,
  ArrayTypeAnnotation: [],
  NumberTypeAnnotation: 0,
};

/** The values that React Native's switches have in a release. */
function createFlags(): Answers {
  const file = require.resolve('react-native/src/private/featureflags/ReactNativeFeatureFlags');
  // Read from the source text: `createNativeFlagGetter('a', false)` becomes a method `a` that
  // returns false. The default has to be valid JSON, or the getter throws when called.
  const flags = readFileSync(file, 'utf8').matchAll(/createNativeFlagGetter\('(\w+)', ([^)]+)\)/g);
  const getters = [...flags].map(([, name, value]) => [name, () => JSON.parse(value!)]);
  return { NativeReactNativeFeatureFlagsCxx: Object.fromEntries(getters) };
}

function createMethod(phone: Phone, name: string, declared: Annotation, aliases: Aliases, answer: Foreign) {
  const { params = [], returnTypeAnnotation } = declared.typeAnnotation ?? declared;
  const returned = returnTypeAnnotation?.type ?? '';
  const isConstants = name.endsWith('.getConstants');
  return (...args: unknown[]) => {
    if (args.length !== params.length) {
      // A refusal is noted as a fault but throws nothing, so the call goes on to its answer.
      phone.refuse(`${name} takes ${params.length} arguments, got ${args.length}`);
    }
    params.forEach((param, index) => {
      const mismatch = findMismatch(param, args[index], aliases);
      if (mismatch) phone.refuse(`${name}: ${param.name} ${mismatch}`);
    });
    if (isConstants) return phone.copy(answer?.() ?? {});
    // This result is not copied: an answer has to use `phone.copy` or `phone.promise` itself where
    // the script needs its own classes.
    if (answer) return answer(...args);
    // Worth noting is a call from which the script expects something, be it a result or a
    // callback. Other calls without an answer pass in silence.
    const isAwaited = returned !== 'VoidTypeAnnotation' || args.some((arg) => typeof arg === 'function');
    if (isAwaited) phone.unanswered.add(name);
    if (returned === 'PromiseTypeAnnotation') return phone.promise(Promise.resolve(null));
    // The copy also keeps the array in `DEFAULTS` from being shared between callers.
    return phone.copy(DEFAULTS[returned]);
  };
}

/**
 * React Native's native modules and those of community packages. Each has the methods that the installed packages declare,
 * and refuses arguments that the native side couldn't convert.
 */
export function installNativeModules(phone: Phone) {
  const signatures: Record<string, ModuleSignature> = loadSignatures(phone.platform);
  // Where two of these name the same module, the later one replaces it whole, not method by
  // method.
  const answers = { ...createSystemModules(phone), ...createPackageModules(phone), ...createFlags() };
  const missing = [...MISSING[phone.platform], ...MISSING.both];

  const create = (name: string) => {
    const declared = signatures[name];
    if (!declared || missing.includes(name)) {
      phone.unanswered.add(name);
      return null;
    }
    const methods = Object.entries(declared.methods).map(([method, signature]) => [
      method,
      createMethod(phone, `${name}.${method}`, signature, declared.aliases, answers[name]?.[method]),
    ]);
    const events = declared.events.map((event) => [event, () => ({ remove() {} })]);
    return refuseUndeclared(phone, name, Object.fromEntries([...methods, ...events]));
  };
  const created = new Map<string, Foreign>();
  phone.global.nativeModuleProxy = new Proxy(
    {},
    {
      get(_target, name) {
        // Symbols and `__esModule` name no module, and must not end up among the unanswered.
        if (typeof name !== 'string' || name === '__esModule') return false;
        // Asks with `has` because null is a result to keep too. A module is made once, so the
        // script gets the same object each time.
        if (!created.has(name)) created.set(name, create(name));
        return created.get(name);
      },
    },
  );
}

/*
 * Puts global.expo in place, with a module for each native signature of the platform. The
 * signatures say which members exist and what they take, and the answers say what they do. A call
 * is checked by findRefusal, run in Node.js, and its result passed through hand on its way to the
 * app. Members that nothing answers are noted in phone.unanswered. The answers have to be complete
 * before the first createModule, which reads constants at once.
 */
import { loadSignatures } from '../build';
import type { Definition, Member } from '../signatures/expo';
import { createAnswers } from './expoAnswers';
import { createClassAnswers } from './expoClasses';
import type { Foreign, Phone } from './phone';
import { refuseUndeclared } from './refuseUndeclared';
import { createSound } from './sound';
import { installWorklets } from './worklets';

/**
 * Left out on every platform but Android, though their signatures are loaded there too.
 */
const ONLY_ANDROID = [
  'BackgroundTimer',
  'ExpoIntentLauncher',
  'ExpoNotificationChannelManager',
  'ExpoNotificationChannelGroupManager',
  'LostConnections',
  'PhotoConverter',
];

/** Declared in no Kotlin. */
const ONLY_IOS: Record<string, Definition> = {
  ShareWindow: {
    members: ['uncover', 'close'].map((name) => ({ kind: 'Function', name, args: [] })),
    classes: {},
    views: [],
  },
};

/** The classes that every module and every native object extends. */
const BASE_CLASSES = `(() => {
  const registry = new WeakMap();
  const listenersOf = (emitter, event) => {
    if (!registry.has(emitter)) registry.set(emitter, new Map());
    const events = registry.get(emitter);
    if (!events.has(event)) events.set(event, new Set());
    return events.get(event);
  };
  class EventEmitter {
    addListener(event, listener) {
      if (typeof listener !== 'function') throw new TypeError('The listener is no function');
      listenersOf(this, event).add(listener);
      return { remove: () => this.removeListener(event, listener) };
    }
    removeListener(event, listener) { listenersOf(this, event).delete(listener); }
    removeAllListeners(event) { listenersOf(this, event).clear(); }
    emit(event, ...args) { for (const listener of [...listenersOf(this, event)]) listener.apply(this, args); }
    listenerCount(event) { return listenersOf(this, event).size; }
  }
  class NativeModule extends EventEmitter {}
  class SharedObject extends EventEmitter { release() {} }
  class SharedRef extends SharedObject {}
  return { EventEmitter, NativeModule, SharedObject, SharedRef };
})()`;

/**
 * Types that aren't listed here are let through unchecked, apart from List, which findRefusal
 * tests itself.
 */
const TYPES: Record<string, string> = {
  String: 'string',
  Boolean: 'boolean',
  Int: 'number',
  Long: 'number',
  Double: 'number',
  Float: 'number',
};

/** What is wrong with arguments by their declaration in Kotlin, such as "options: PickerOptions?". */
function findRefusal(declared: string[], given: unknown[]): string | undefined {
  // The native side declares a Promise as a parameter, but the app never passes one.
  const params = declared.filter((param) => !/:\s*Promise$/.test(param));
  // A function given by name: its parameters stand elsewhere.
  if (params[0]?.startsWith('?')) return undefined;
  // Optional is what may be null or has a default: "a: Int?" and "a: Int = 1" are. "a: List<Int?>"
  // isn't, as its question mark belongs to the items.
  const isOptional = (param: string) => /\?\s*(=|\/\*|$)|=/.test(param);
  // Counts up to the last parameter that is required: for (a: Int?, b: Int) it is 2, since b can't
  // be reached without giving a. If all are optional, findLastIndex gives -1 and the count is 0.
  const required = params.findLastIndex((param) => !isOptional(param)) + 1;
  if (given.length > params.length || given.length < required) {
    return `takes (${params.join(', ')}), got ${given.length} arguments`;
  }
  for (const [index, value] of given.entries()) {
    const param = params[index]!;
    // Takes the type without what stands in its angle brackets: "items: List<String>?" gives
    // "List" and "?". The items themselves aren't checked.
    const [, type, mayBeAbsent] = /:\s*(\w+)(?:<.*>)?(\??)/.exec(param) ?? [];
    if (!type) continue;
    if (value === null || value === undefined) {
      // What a record is made of has defaults.
      const hasDefaults = value === undefined && /(Options|Record|Request|Config)$/.test(type);
      if (!mayBeAbsent && !hasDefaults) return `${param} is ${value}`;
    } else if (TYPES[type] && typeof value !== TYPES[type]) return `${param} is ${typeof value} ${value}`;
    else if (type === 'List' && !Array.isArray(value)) return `${param} is no array`;
  }
  return undefined;
}

/**
 * Arrays count from either side, but objects only if Node.js made them, since those of the phone
 * have another Object.prototype. Instances of classes aren't plain.
 */
const isPlain = (value: unknown) =>
  Array.isArray(value) ||
  (!!value && typeof value === 'object' && Object.getPrototypeOf(value) === Object.prototype);

/** Expo's native modules: each has the members that its native source declares, and refuses what that can't convert. */
export function installExpoModules(phone: Phone) {
  const { global, inside } = phone;
  // On Android the spread value is false, which adds nothing.
  const signatures: Record<string, Definition> = {
    ...loadSignatures('expo'),
    ...(phone.platform === 'ios' && ONLY_IOS),
  };
  const classes = inside(BASE_CLASSES);
  const { sound, module: soundModule, classes: soundClasses } = createSound(phone);
  phone.sound = sound;
  const answers = createAnswers(phone);
  // Joins the permission answers that ExpoAudio has already, and must come before its module is
  // made from them.
  Object.assign(answers.ExpoAudio!, soundModule);
  const classAnswers = { ...createClassAnswers(phone), ...soundClasses };
  // Made inside the phone, so that the app gets a class of its own world. The constructor passes
  // the new object out to create, which does the work in Node.js.
  const makeClass = inside(
    '(Base, create) => class extends Base { constructor(...args) { super(); create(this, args); } }',
  );
  const isShared = (value: unknown) => value instanceof classes.SharedObject;
  // Plain values are copied for the phone. An array with a shared object directly in it goes as it
  // is, so that the app gets the very object and not a copy.
  const hand = (value: unknown) =>
    isPlain(value) && !(Array.isArray(value) && value.some(isShared)) ? phone.copy(value) : value;
  // Weak, so that noting a release doesn't keep the object in memory.
  const released = new WeakSet<object>();

  /** The first declared parameter of a class's method is the object itself. */
  function createMethod(name: string, { kind, args }: Member, answer: Foreign, isOfObject = false) {
    const declared = isOfObject ? args.slice(1) : args;
    // A function and not an arrow, as this has to be the object it is called on.
    return function method(this: Foreign, ...given: unknown[]) {
      const refusal = findRefusal(declared, given);
      if (refusal) phone.refuse(`${name} ${refusal}`);
      // Noted when called, not when made, so the set names only what the app really used. Such a
      // call yields undefined.
      if (!answer) phone.unanswered.add(name);
      const run = () => {
        if (isOfObject && released.has(this)) throw new Error(`${name}: the object was released before`);
        return answer?.(...(isOfObject ? [this, ...given] : given));
      };
      if (kind.includes('Async')) {
        // The answer starts after the call has returned, and whatever it throws becomes a
        // rejection. The arguments were checked before that, during the call itself.
        return phone.promise(Promise.resolve().then(async () => hand(await run())));
      }
      try {
        return hand(run());
      } catch (error) {
        // An error of Node.js would fail the app's instanceof Error, so its message moves into one
        // of the phone's.
        throw new global.Error((error as Error).message);
      }
    };
  }

  function createClass(name: string, { members, classes: inner }: Definition) {
    // Answers go by the last part of the name: "FileSystem.File" finds "File". Classes of the same
    // name in two modules would thus share one answer.
    const answer = classAnswers[name.split('.').at(-1)!] ?? {};
    const declared = members.find(({ kind }) => kind === 'Constructor');
    const Class = makeClass(classes.SharedObject, (object: Foreign, args: unknown[]) => {
      // A class without a declared constructor can't be made by the app, so every new is refused.
      const refusal = declared ? findRefusal(declared.args, args) : 'has no constructor';
      if (refusal) phone.refuse(`new ${name} ${refusal}`);
      // Not enumerable, so the app doesn't meet it when it lists or spreads the object. It has to
      // exist before create, which puts its first state there.
      Object.defineProperty(object, 'native', { value: {}, writable: true });
      answer.create?.(object, ...args);
    });
    for (const member of members) {
      if (!member.name || member.kind === 'Constructor' || member.kind === 'Events') continue;
      const key = member.name;
      const full = `${name}.${key}`;
      if (member.kind === 'Property') {
        Object.defineProperty(Class.prototype, key, {
          get() {
            // Asked anew at each read, so the app sees the present state of the object.
            return hand(answer.get?.[key]?.(this));
          },
          // Without a setter an assignment would throw in strict mode. The assigned value isn't
          // kept.
          set() {},
          enumerable: true,
          configurable: true,
        });
      } else if (member.kind.startsWith('Static')) {
        // Static members belong to no object, so their first declared parameter is a real one and
        // is checked.
        Class[key] = createMethod(full, member, answer.static?.[key]);
      } else {
        // Only the answer's own keys count: a method named toString would otherwise find the one
        // that every object inherits.
        const own = Object.hasOwn(answer, key) ? answer[key] : undefined;
        Class.prototype[key] = createMethod(full, member, own, true);
      }
    }
    // Set after the members, so it replaces a release that the signature declares. From then on
    // the object's methods throw.
    Class.prototype.release = function release(this: Foreign) {
      released.add(this);
      answer.release?.(this);
    };
    for (const [innerName, body] of Object.entries(inner)) Class[innerName] = createClass(innerName, body);
    return Class;
  }

  function createModule(name: string, { members, classes: own }: Definition) {
    const module = Object.assign(new classes.NativeModule(), { __expo_module_name__: name });
    const answer = answers[name] ?? {};
    for (const member of members) {
      if (!member.name || member.kind === 'Events' || member.kind === 'Constants') continue;
      const full = `${name}.${member.name}`;
      if (member.kind === 'Constant' || member.kind === 'Property') {
        // A constant is read once, while the module is made, so a missing one is noted even if the
        // app never uses it. It becomes null.
        if (!(member.name in answer)) phone.unanswered.add(full);
        module[member.name] = hand(answer[member.name]) ?? null;
      } else module[member.name] = createMethod(full, member, answer[member.name]);
    }
    for (const [key, value] of Object.entries(answer)) {
      // Adds values whose names the signature doesn't give, as with a Constants member, skipped
      // above. It also overwrites: an answer that is undefined, such as giveBack on iOS, takes
      // away the method made before.
      if (typeof value !== 'function') module[key] = hand(value);
    }
    for (const [className, body] of Object.entries(own)) {
      module[className] = createClass(`${name}.${className}`, body);
    }
    // Comes last, when every member and class is in place.
    return refuseUndeclared(phone, name, module);
  }

  const names = Object.keys(signatures).filter(
    (name) => phone.platform === 'android' || !ONLY_ANDROID.includes(name),
  );
  global.expo = {
    ...classes,
    modules: Object.fromEntries(names.map((name) => [name, createModule(name, signatures[name]!)])),
    expoModulesCoreVersion: phone.copy({ version: '57.0.0', major: 57, minor: 0, patch: 0 }),
    uuidv4: () => crypto.randomUUID(),
    getViewConfig(name: string) {
      const view = signatures[name]?.views[0];
      if (!view) return null;
      // React Native wants a map of names, so a prop "color" becomes color: true.
      const props = view.members.filter(({ kind }) => kind === 'Prop').map((prop) => [prop.name, true]);
      const events = view.members.filter(({ kind }) => kind === 'Events').flatMap(({ args }) => args);
      // Native events go by another name than their props: "onChange" is listed as topChange, with
      // onChange as its registrationName.
      const types = events.map((event) => [event.replace(/^on/, 'top'), { registrationName: event }]);
      return phone.copy({
        validAttributes: Object.fromEntries(props),
        directEventTypes: Object.fromEntries(types),
      });
    },
    async reloadAppAsync() {
      // Nothing is loaded again here: the databases are left first, and then the restart is noted
      // for whoever runs the phone.
      phone.leaveDatabases();
      phone.hasRestarted = true;
    },
    installOnUIRuntime() {},
  };
  installWorklets(phone);
}

/*
 * Answers the calls of the app's file and folder objects with real files on disk. One factory
 * serves both kinds, told apart by `isFolder`. The only state of an object is the address in
 * `object.native.uri`, which `create` has to set before other methods can use it. Those that touch
 * the disk go through `pathOf`, which turns the address into a path.
 */
import fs from 'node:fs';
import path from 'node:path';

import { checkForJava, isOthers, toContentUri, toPath, toUri, typeOf } from './fileAddress';
import type { Foreign, Phone } from './phone';
import type { Answers } from './systemModules';

/** `object.native` is what belongs to the native half: the address of a file, which Android reads with its first use. */
type NativeFile = { native: { uri: string } };
type CreateOptions = { intermediates?: boolean; idempotent?: boolean; overwrite?: boolean };

/** iOS leaves these as they are in an address: $&+,:;=@ */
const PLAIN_ON_IOS = /%(?:24|26|2B|2C|3A|3B|3D|40)/g;

/** Android finds the type of its own files by their names, and only by plain ones. Another app tells that of its files. */
const PLAIN_NAME = /^[\w.()%-]+$/;

/**
 * The script runs in a context of its own, where a Node `Buffer` is no instance of `Uint8Array`;
 * so the bytes are copied into an array made there.
 */
export function toPhoneBytes(phone: Phone, data: Buffer): Foreign {
  const bytes = new phone.global.Uint8Array(data.length);
  bytes.set(data);
  return bytes;
}

function createFileClass(phone: Phone, isFolder: boolean) {
  const isAndroid = phone.platform === 'android';
  // For `a+b.txt` iOS keeps the plus sign, while Android gets `a%2Bb.txt`. A `#` stays encoded on
  // both, or it would end the path.
  const uriOf = (file: string) =>
    isAndroid ? toUri(file) : toUri(file).replace(PLAIN_ON_IOS, decodeURIComponent);
  const pathOf = ({ native }: NativeFile) => {
    const { uri } = native;
    if (isAndroid && !isOthers(uri)) checkForJava(uri);
    return toPath(uri);
  };
  // A file where a folder is meant counts as absent, and the other way round.
  const exists = (object: NativeFile) => {
    const stats = fs.statSync(pathOf(object), { throwIfNoEntry: false });
    return !!stats && stats.isDirectory() === isFolder;
  };

  /** Makes room where a file is to lie, in a folder that must be there. */
  function clear(target: string, options?: CreateOptions) {
    if (!fs.existsSync(path.dirname(target))) throw new Error('The destination path does not exist');
    if (!fs.existsSync(target)) return;
    if (!options?.overwrite) throw new Error('Destination already exists');
    fs.rmSync(target, { recursive: true });
  }

  return {
    // With a string only the address is stored and the disk stays untouched, so the object may
    // name something that isn't there yet.
    create: (object: NativeFile, given?: string | CreateOptions, options?: CreateOptions) => {
      // Also the method "create", whose first argument are its options.
      if (typeof given === 'string') {
        // iOS takes a path too.
        object.native.uri = isAndroid ? given : uriOf(given.startsWith('/') ? given : toPath(given));
        return;
      }
      const { intermediates, idempotent, overwrite } = given ?? options ?? {};
      if (isFolder && idempotent && exists(object)) return;
      const file = pathOf(object);
      if (fs.existsSync(file) && !overwrite) throw new Error('It already exists');
      // Parents come first, because neither of the two calls below makes them.
      if (intermediates) fs.mkdirSync(path.dirname(file), { recursive: true });
      if (isFolder) fs.mkdirSync(file);
      else fs.writeFileSync(file, '');
    },
    validatePath() {},
    delete: (object: NativeFile) => fs.rmSync(pathOf(object), { recursive: true }),
    copy: async (object: NativeFile, to: NativeFile, options?: CreateOptions) => {
      const target = pathOf(to);
      clear(target, options);
      fs.cpSync(pathOf(object), target, { recursive: true });
    },
    move: async (object: NativeFile, to: NativeFile, options?: CreateOptions) => {
      // Has to come before `clear`, which may already remove the target.
      if (isOthers(object.native.uri)) throw new Error('Content provider file cannot be moved');
      const target = pathOf(to);
      clear(target, options);
      fs.renameSync(pathOf(object), target);
      // The object follows its file, so later calls find it in the new place. `copy` changes
      // neither address.
      object.native.uri = uriOf(target);
    },
    listAsRecords: (object: NativeFile) => {
      // To Android an absent folder is an empty one.
      if (isAndroid && !exists(object)) return [];
      // On iOS an absent folder gets this far, and `readdirSync` throws.
      const folder = pathOf(object);
      return fs.readdirSync(folder, { withFileTypes: true }).map((entry) => {
        const isDirectory = entry.isDirectory();
        const uri = uriOf(path.join(folder, entry.name)) + (isDirectory ? '/' : '');
        return { isDirectory, uri };
      });
    },
    text: async (object: NativeFile) => fs.readFileSync(pathOf(object), 'utf8'),
    bytes: async (object: NativeFile) => toPhoneBytes(phone, fs.readFileSync(pathOf(object))),
    textSync: (object: NativeFile) => fs.readFileSync(pathOf(object), 'utf8'),
    write: (object: NativeFile, content: string) => fs.writeFileSync(pathOf(object), content),
    get: {
      uri: (object: NativeFile) => {
        // Called for its check alone: an address that Java refuses throws here too.
        pathOf(object);
        return object.native.uri.replace(/\/$/, '') + (isFolder ? '/' : '');
      },
      contentUri: (object: NativeFile) => (isAndroid ? toContentUri(pathOf(object)) : undefined),
      exists,
      size: (object: NativeFile) => (exists(object) ? fs.statSync(pathOf(object)).size : null),
      modificationTime: (object: NativeFile) =>
        exists(object) ? Math.round(fs.statSync(pathOf(object)).mtimeMs) : null,
      type: (object: NativeFile) => {
        const file = pathOf(object);
        // `my photo.jpg` has no type on Android because of its space, but is `image/jpeg` on iOS.
        const isKnown = !isAndroid || isOthers(object.native.uri) || PLAIN_NAME.test(path.basename(file));
        return (isKnown && typeOf(file)) || null;
      },
    },
  };
}

export const createFileClasses = (phone: Phone): Answers => ({
  FileSystemFile: createFileClass(phone, false),
  FileSystemDirectory: createFileClass(phone, true),
});

import fs from 'node:fs';
import path from 'node:path';

import { createDatabaseClasses } from './database';
import { isOthers, toContentUri, toPath, toUri, typeOf } from './fileAddress';
import type { Foreign, Phone } from './phone';
import type { Answers } from './systemModules';

/** `object.native` is what belongs to the native half: of a file, where it lies and whether another app has it. */
type NativeFile = { native: { path: string; isOthers?: boolean } };
type CreateOptions = { intermediates?: boolean; idempotent?: boolean; overwrite?: boolean };

/** Android finds the type of its own files by their names, and only by plain ones. Another app tells that of its files. */
const PLAIN_NAME = /^[\w.()%-]+$/;

function toPhoneBytes(phone: Phone, data: Buffer) {
  const bytes = new phone.global.Uint8Array(data.length);
  bytes.set(data);
  return bytes;
}

function createFileClass(phone: Phone, isFolder: boolean) {
  const exists = ({ native }: NativeFile) =>
    fs.existsSync(native.path) && fs.statSync(native.path).isDirectory() === isFolder;
  return {
    create: (object: NativeFile, given?: string | CreateOptions, options?: CreateOptions) => {
      // Also the method "create", whose first argument are its options.
      if (typeof given === 'string') {
        object.native.path = toPath(given);
        object.native.isOthers = isOthers(given);
        return;
      }
      const { intermediates, idempotent, overwrite } = given ?? options ?? {};
      if (fs.existsSync(object.native.path) && !idempotent && !overwrite)
        throw new Error('It already exists');
      if (isFolder) fs.mkdirSync(object.native.path, { recursive: !!intermediates || !!idempotent });
      else fs.writeFileSync(object.native.path, '');
    },
    validatePath() {},
    delete: ({ native }: NativeFile) => fs.rmSync(native.path, { recursive: true }),
    copy: async ({ native }: NativeFile, target: NativeFile, options?: CreateOptions) => {
      if (fs.existsSync(target.native.path) && !options?.overwrite)
        throw new Error('Destination already exists');
      fs.cpSync(native.path, target.native.path, { recursive: true });
    },
    move: async ({ native }: NativeFile, target: NativeFile) => {
      fs.renameSync(native.path, target.native.path);
      native.path = target.native.path;
    },
    listAsRecords: ({ native }: NativeFile) =>
      fs.readdirSync(native.path, { withFileTypes: true }).map((entry) => {
        const isDirectory = entry.isDirectory();
        return { isDirectory, uri: toUri(path.join(native.path, entry.name)) + (isDirectory ? '/' : '') };
      }),
    text: async ({ native }: NativeFile) => fs.readFileSync(native.path, 'utf8'),
    bytes: async ({ native }: NativeFile) => toPhoneBytes(phone, fs.readFileSync(native.path)),
    textSync: ({ native }: NativeFile) => fs.readFileSync(native.path, 'utf8'),
    write: ({ native }: NativeFile, content: string) => fs.writeFileSync(native.path, content),
    get: {
      uri: ({ native }: NativeFile) =>
        native.isOthers ? toContentUri(native.path) : toUri(native.path) + (isFolder ? '/' : ''),
      contentUri: ({ native }: NativeFile) => toContentUri(native.path),
      exists,
      size: (object: NativeFile) => (exists(object) ? fs.statSync(object.native.path).size : 0),
      type: ({ native }: NativeFile) => {
        const isKnown =
          phone.platform === 'ios' || native.isOthers || PLAIN_NAME.test(path.basename(native.path));
        return (isKnown && typeOf(native.path)) || null;
      },
    },
  };
}

function createNetworkClasses(phone: Phone) {
  const toBytes = (data: Buffer) => toPhoneBytes(phone, data);
  const checkValues = (name: string, values: [string, unknown][]) => {
    for (const [key, value] of values)
      if (typeof value !== 'string') phone.refuse(`${name}: "${key}" is ${typeof value}`);
  };
  return {
    NativeResponse: {
      startStreaming: async ({ native }: Foreign) => toBytes(await native.data),
      arrayBuffer: async ({ native }: Foreign) => toBytes(await native.data).buffer,
      text: async ({ native }: Foreign) => String(await native.data),
      get: {
        _rawHeaders: ({ native }: Foreign) => native.headers,
        status: ({ native }: Foreign) => native.status,
        statusText: ({ native }: Foreign) => native.statusText,
        url: ({ native }: Foreign) => native.url,
        bodyUsed: () => false,
        redirected: () => false,
      },
    },
    NativeRequest: {
      create: (object: Foreign, response: Foreign) => {
        object.native = { response: response.native, abort: new AbortController() };
      },
      start: async (
        { native }: Foreign,
        url: string,
        { method, headers = [], redirect }: Foreign,
        body?: Foreign,
      ) => {
        checkValues('A request', headers);
        if (phone.isOffline) throw new Error('No network');
        phone.requests.push(`${method ?? 'GET'} ${url}`);
        const options = {
          method,
          redirect,
          headers: Object.fromEntries(headers),
          signal: native.abort.signal,
        };
        const reply = await fetch(url, { ...options, body: body && Buffer.from(body) });
        const data = reply.arrayBuffer().then(Buffer.from);
        data.catch(() => {});
        const { status, statusText } = reply;
        Object.assign(native.response, {
          status,
          statusText,
          url: reply.url,
          headers: [...reply.headers],
          data,
        });
      },
      cancel: async ({ native }: Foreign) => native.abort.abort(),
    },
    FileSystemUploadTask: {
      create: (object: Foreign) => {
        object.native = new AbortController();
      },
      start: async (
        { native }: Foreign,
        url: string,
        file: NativeFile,
        { headers, parameters, fieldName, mimeType }: Foreign,
      ) => {
        checkValues('Upload, headers', Object.entries(headers ?? {}));
        checkValues('Upload, parameters', Object.entries(parameters ?? {}));
        const form = new FormData();
        for (const [name, value] of Object.entries<string>(parameters ?? {})) form.append(name, value);
        const { path: source } = file.native;
        form.append(
          fieldName,
          new Blob([fs.readFileSync(source)], { type: mimeType }),
          path.basename(source),
        );
        phone.requests.push(`POST ${url}`);
        phone.uploaded.push(mimeType);
        const reply = await fetch(url, {
          method: 'POST',
          headers: { ...headers },
          body: form,
          signal: native.signal,
        });
        return { status: reply.status, body: await reply.text(), headers: Object.fromEntries(reply.headers) };
      },
      cancel: ({ native }: Foreign) => native.abort(),
    },
  };
}

/** Players and a recorder that take no time. */
function createMediaClasses(phone: Phone) {
  const play = (isPlaying: boolean) => (object: Foreign) => {
    object.native.isPlaying = isPlaying;
    const status = { playing: isPlaying, isLoaded: true, currentTime: 0, duration: 5, didJustFinish: false };
    phone.guard(() => object.emit('playbackStatusUpdate', phone.copy(status)))();
    phone.guard(() => object.emit('playingChange', phone.copy({ isPlaying })))();
  };
  const player = {
    create(_object: Foreign, source: unknown) {
      phone.played.push(source);
    },
    play: play(true),
    pause: play(false),
    remove() {},
    seekTo: async () => {},
    replaceAsync: async () => {},
    get: {
      playing: ({ native }: Foreign) => !!native.isPlaying,
      isLoaded: () => true,
      duration: () => 5,
      currentTime: () => 0,
      status: () => 'readyToPlay',
      currentStatus: ({ native }: Foreign) => ({
        playing: !!native.isPlaying,
        isLoaded: true,
        currentTime: 0,
        duration: 5,
      }),
    },
  };
  const recording = path.join(phone.storage.folder, 'cache/recording.aac');
  const save = (uri: string) => {
    const file = toPath(uri);
    if (!fs.existsSync(file) || !path.extname(file)) throw new Error(`Failed to create an asset of ${uri}`);
    phone.saved = path.basename(file);
  };
  return {
    AudioPlayer: player,
    VideoPlayer: player,
    AudioRecorder: {
      prepareToRecordAsync: async () => {},
      record: () => fs.writeFileSync(recording, 'sound'),
      stop: async () => {},
      get: { uri: () => toUri(recording), isRecording: () => true, currentTime: () => 2 },
    },
    Album: {
      static: { get: async () => null, create: async (_name: string, [uri]: string[]) => save(uri!) },
    },
    Asset: { static: { create: async (uri: string) => save(uri) } },
  };
}

/** What the objects of Expo's native modules do: files on this disk, real requests, a database, players. */
export const createClassAnswers = (phone: Phone): Answers => ({
  FileSystemFile: createFileClass(phone, false),
  FileSystemDirectory: createFileClass(phone, true),
  ...createNetworkClasses(phone),
  ...createMediaClasses(phone),
  ...createDatabaseClasses(phone),
});

/*
 * Gives the classes of native objects their behaviour: requests go out through fetch, while
 * players and albums only note what they were asked. A method gets the object itself first and
 * keeps its state in object.native. A request and its response work through shared state: create
 * links the two, start fills the response's part, and the response's methods read from it. So a
 * response has nothing to read until start has got its reply.
 */
import fs from 'node:fs';
import path from 'node:path';

import { createDatabaseClasses } from './database';
import { toPath } from './fileAddress';
import { createFileClasses, toPhoneBytes } from './fileClasses';
import type { Foreign, Phone } from './phone';
import type { Answers } from './systemModules';
import { checkValues, createUploadClass } from './transfers';

function createNetworkClasses(phone: Phone) {
  const toBytes = (data: Buffer) => toPhoneBytes(phone, data);
  return {
    NativeResponse: {
      // The whole body comes as one piece, once it has been read to its end.
      startStreaming: async ({ native }: Foreign) => toBytes(await native.data),
      arrayBuffer: async ({ native }: Foreign) => toBytes(await native.data).buffer,
      // String decodes the Buffer as UTF-8.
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
        // The request holds the response's very state object. That is why start fills it with
        // Object.assign: a new object in its place would never reach the response.
        object.native = { response: response.native, abort: new AbortController() };
      },
      start: async (
        { native }: Foreign,
        url: string,
        { method, headers = [], redirect }: Foreign,
        body?: Foreign,
      ) => {
        // The order decides what is noted: a refused connection leaves no trace in phone, a call
        // on a dead line is first among stuckCalls, and it joins requests only when that line has
        // ended.
        checkValues(phone, 'A request', headers);
        if (phone.isOffline) throw new Error('No network');
        if (phone.deadLine) {
          phone.stuckCalls.push(url);
          await phone.deadLine.end;
        }
        phone.requests.push(`${method ?? 'GET'} ${url}`);
        const options = {
          method,
          redirect,
          headers: Object.fromEntries(headers),
          signal: native.abort.signal,
        };
        // fetch resolves as soon as the headers are in, so start can finish while the body is
        // still arriving.
        const reply = await fetch(url, { ...options, body: body && Buffer.from(body) });
        const data = reply.arrayBuffer().then(Buffer.from);
        // A body that fails or is cancelled before anyone reads it would count as an unhandled
        // rejection. The handler is on a branch of its own, so whoever awaits data still gets the
        // error.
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
      // Ends both a fetch under way and a body still being read, as they share one signal.
      cancel: async ({ native }: Foreign) => native.abort.abort(),
    },
  };
}

function createMediaClasses(phone: Phone) {
  const play = (isPlaying: boolean) => (object: Foreign) => {
    // Set before the event goes out, so that a listener that reads playing finds the new value.
    object.native.isPlaying = isPlaying;
    phone.guard(() => object.emit('playingChange', phone.copy({ isPlaying })))();
  };
  const save = (uri: string) => {
    const file = toPath(uri);
    // An asset needs a file that exists and has an extension: one named "photo" is turned down,
    // "photo.jpg" is taken.
    if (!fs.existsSync(file) || !path.extname(file)) throw new Error(`Failed to create an asset of ${uri}`);
    phone.saved = path.basename(file);
  };
  return {
    VideoPlayer: {
      create(object: Foreign, source: unknown) {
        phone.played.push(source);
        const tell = phone.guard(() => object.emit('statusChange', phone.copy({ status: 'readyToPlay' })));
        // Tells of it in a later turn, so that the app can add its listener to the new player
        // first.
        setTimeout(tell);
      },
      generateThumbnailsAsync: async () => {
        const picture = { __expo_shared_object_id__: 1, nativeRefType: 'image', width: 480, height: 270 };
        // The list and the picture are made with the phone's own classes. global.expo is looked up
        // at the call, since it is only there once the modules are installed.
        return phone.global.Array.of(Object.assign(new phone.global.expo.SharedRef(), picture));
      },
      play: play(true),
      pause: play(false),
      replaceAsync: async () => {},
      get: {
        // Undefined until the first play or pause, which has to read as false.
        playing: ({ native }: Foreign) => !!native.isPlaying,
        duration: () => 5,
        currentTime: () => 0,
        status: () => 'readyToPlay',
      },
    },
    Album: {
      static: { get: async () => null, create: async (_name: string, [uri]: string[]) => save(uri!) },
    },
    Asset: { static: { create: async (uri: string) => save(uri) } },
  };
}

/** What the objects of Expo's native modules do: files on this disk, real requests, a database, players. */
export const createClassAnswers = (phone: Phone): Answers => ({
  ...createFileClasses(phone),
  ...createNetworkClasses(phone),
  FileSystemUploadTask: createUploadClass(phone),
  ...createMediaClasses(phone),
  ...createDatabaseClasses(phone),
});

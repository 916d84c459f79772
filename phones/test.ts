/*
 * Sends phones of each platform through whole journeys of a user and prints which of them passed.
 * The scripts are built first, then one server is shared by most journeys; those here that change
 * a server through its control address start their own, so that they can't disturb the rest. A
 * journey acts through a User, waits until something is seen or counted, and then checks what the
 * phone, its storage or the server has recorded. An error ends just its own journey, and the next
 * one in the list still runs.
 */
import assert from 'node:assert/strict';
import { type Dirent, existsSync, readdirSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import { startServer } from '../server';
import { buildPhones, compile, type Platform, PLATFORMS } from './build';
import { toContentUri, toUri } from './device/fileAddress';
import { ORDERS } from './device/phone';
import type { View } from './device/screen';
import { createStorage } from './device/storage';
import { drawAnew } from './drawnAnew';
import { allowNetwork } from './firstStart';
import { fillPhone } from './fullPhone';
import { loseLine } from './lostLine';
import { notify } from './notify';
import {
  lockChats,
  openLockSettings,
  PASSCODE,
  passHours,
  recognise,
  typePasscode,
  typeWithThumbs,
} from './screenLock';
import { User } from './user';
import { write } from './writing';

/** Has a server do what its app never asks for, such as "POST settings". */
async function control(server: string, action: string, body?: object) {
  // "POST settings" becomes a POST to /_control/settings. Without a body stringify gives undefined
  // and none is sent, which matters since fetch refuses a GET that has one.
  const [method, name] = action.split(' ');
  return (await fetch(`${server}/_control/${name}`, { method, body: JSON.stringify(body) })).json();
}

/** From the first start to a restart: what every user of a phone does. */
async function walk(platform: Platform, server: string) {
  const user = new User({ platform, server });
  const text = `Written on ${platform}`;
  // Screenshots of whole chats.
  user.phone.pictureSize = { width: 1080, height: 13_800 };

  await user.logIn();
  await user.press('方海');
  await user.type('messagebox-input', text);
  await user.press('messagebox-send-message');
  await user.see(text);

  await user.press('messagebox-actions');
  await user.press('messagebox-attach-photo');
  await user.see('share-view');
  await user.press('发送');
  // An upload is noted when it begins, so this doesn't yet mean that it has arrived.
  await user.waitFor('the upload', () => user.phone.requests.some((call) => call.includes('rooms.upload')));
  await user.press('message-image');
  // A width that is missing gives NaN, which isn't above 100 either, so the wait lasts until the
  // picture has really been laid out.
  await user.waitFor('a picture that is laid out large enough to be read', () =>
    user.phone.screen
      .views()
      .some(
        ({ parent, props }) =>
          parent?.props.testID === 'image-viewer-picture' && parseFloat(props.width) > 100,
      ),
  );
  await user.press('save-image');
  await user.waitFor('the saved picture', () => user.phone.saved?.endsWith('.jpg'));

  user.restart();
  // A room opens under a slow finger too.
  await user.press('方海', 700);
  await user.see(text);

  // Started from the notification, the app has to show the room with the earlier text without any
  // press on the list.
  user.restart({ launchNotification: notify(platform, new URL(server).host, 'fanghai') });
  await user.see(text);

  await user.press('header-back');
  // A press meant for the list may otherwise meet the room that is leaving.
  await user.waitFor('the room to go', () => !user.phone.screen.find('room-view'));
  await user.press('项目组');
  await user.press('晨雾灯硬件');
  // The picture made from a video is recognised by its source, which is a number.
  const isMade = ({ name, props }: View) => name.endsWith('ExpoImage') && typeof props.source === 'number';
  await user.waitFor('the first picture of a video', () => user.phone.screen.views().some(isMade));
  user.phone.close();
}

/** Android ends the app behind its camera, and breaks off its uploads while it isn't seen. */
async function interrupt(user: User, server: string) {
  await user.press('messagebox-actions');
  // Has to be set before the camera is opened, since that is the moment at which the app ends.
  user.phone.endsBehindCamera = true;
  await user.press('messagebox-attach-video');
  await user.waitFor('the end of the app', () => user.phone.isClosed);

  const isUpload = (call: string) => call.includes('rooms.upload');
  // The room is the last part of an earlier upload's address: "abc" in one that ends in
  // rooms.upload/abc. There must have been an upload before, which sendFiles sees to.
  const room = user.phone.requests.find(isUpload)!.split('/').at(-1);
  // The rule counts for one call: the first upload is held back and would then get a 503, the
  // second goes through.
  const rules = [{ call: `POST rooms.upload/${room}`, status: 503, delay: 60_000, times: 1 }];
  await control(server, 'POST rules', { rules });
  // With an empty log, an upload found in it below can only be one that came after this.
  await control(server, 'DELETE log');

  user.restart();
  // The app was ended before it got the video, so opening the room must offer it without another
  // visit to the camera.
  await user.press('苏晴');
  await user.see('share-view');
  await user.press('发送');
  await user.waitFor('the upload', () => user.phone.uploads.size);
  // The server reads the whole video before it holds its answer back.
  await user.waitFor('its arrival', async () => isUpload(JSON.stringify(await control(server, 'GET log'))));
  user.phone.leave();
  // Leaving the app must break the upload off; the held answer would otherwise keep it running.
  await user.waitFor('its end', () => !user.phone.uploads.size);
  user.phone.comeBack();
  // One call is the upload that was broken off, the other its repetition after the return.
  await user.waitFor('the next', () => user.phone.requests.filter(isUpload).length === 2);
  await user.waitFor('the end of the upload', () => !user.phone.screen.find('room-upload'));
}

/** Whatever their names are, chosen files are sent, and nothing of them stays on the phone. */
async function sendFiles(platform: Platform) {
  const { url, stop } = await startServer({ control: true });
  const user = new User({ platform, server: url });
  const { storage, uploaded } = user.phone;
  await user.logIn();
  await user.press('苏晴');
  const sent: string[] = [];
  // Types are added to sent in the order in which they are expected. The wait compares the number
  // of all uploads so far, so a source that gives too few files stops here, and the next one
  // starts after these have begun.
  const send = async (source: string, ...types: string[]) => {
    await user.press('messagebox-actions');
    await user.press(`messagebox-attach-${source}`);
    await user.see('share-view');
    await user.press('发送');
    await user.waitFor('the room', () => !user.phone.screen.find('share-view'));
    sent.push(...types);
    await user.waitFor(`the uploads from ${source}`, () => uploaded.length === sent.length);
  };
  await send('file', 'application/pdf', 'text/plain');
  // One choice may bring several files: with the two from before, five uploads must have begun
  // after this.
  await send('library', 'image/jpeg', 'image/jpeg', 'video/mp4');
  await send('photo', 'image/jpeg');
  await send('video', 'video/mp4');
  // Compares types and order, where the waits above looked at the number alone.
  assert.deepEqual(uploaded, sent);
  await user.waitFor('the end of the uploads', () => !user.phone.screen.find('room-upload'));
  // The brackets, the bar and the percent sign must survive the way through addresses and file
  // names.
  await user.see('[年度] 报告|100%.pdf');

  if (platform === 'android') await interrupt(user, url);

  // The limit is in bytes and shown in steps of a thousand: 12_000_000 appears as 12 MB. The video
  // is above it, so the share view refuses it and its file has to go as well.
  await control(url, 'POST settings', { FileUpload_MaxFileSize: 12_000_000 });
  await user.press('messagebox-actions');
  await user.press('messagebox-attach-video');
  await user.see('只能上传12 MB以内的文件');
  await user.press('关闭');
  await user.waitFor('the room', () => !user.phone.screen.find('share-view'));

  const isContent = ({ name }: Dirent) => /\.(pdf|txt|jpe?g|heic|mp4)$/.test(name);
  // Looks for files by their endings, so that databases and settings of the app may stay. All four
  // folders must exist, because readdirSync throws on a missing one.
  const left = ['files', 'group', 'cache', 'tmp'].flatMap((folder) =>
    readdirSync(path.join(storage.folder, folder), { recursive: true, withFileTypes: true }).filter(
      isContent,
    ),
  );
  assert.deepEqual(left, []);
  user.phone.close();
  await stop();
}

/** Others share a text and files, while the app shows the room that they are sent to. */
async function share(platform: Platform, server: string) {
  const app = new User({ platform, server });
  await app.logIn();
  await app.press('周可');
  await app.see('messagebox-input');

  const text = `Shared on ${platform}`;
  const forText = app.share([{ type: 'text', value: text }]);
  // The window must keep the shared text through every redraw, as the other app hands it over just
  // once.
  if (platform === 'android') for (const order of ORDERS) await forText.phone.drawAnew(order);
  await forText.waitFor('the end of its cover', () => !forText.phone.isCovered);
  await forText.press('周可');
  await forText.press('share-view-send');
  await forText.waitFor('its end', () => forText.phone.hasEnded);
  forText.phone.close();
  // The app itself was never touched meanwhile: the text has to reach its open room from the
  // server.
  await app.see(text);

  // What each file must be uploaded as. Android turns HEIC pictures into JPEG, iOS sends them as
  // they are. The names bring spaces, Chinese characters and percent signs into the addresses.
  const types = {
    '微信图片 1.jpg': 'image/jpeg',
    'IMG_1.heic': platform === 'android' ? 'image/jpeg' : 'image/heic',
    'IMG_2.heic': platform === 'android' ? 'image/jpeg' : 'image/heic',
    '合同.pdf': 'application/pdf',
    '100%.pdf': 'application/pdf',
  };
  const shared = Object.keys(types).map((name) => {
    // Of iOS the window gets a copy.
    const folder = platform === 'android' ? 'picked' : 'tmp';
    const file = path.join(app.phone.storage.folder, folder, name);
    writeFileSync(file, name);
    // Android hands over a content address, iOS a plain file address.
    return { type: 'media' as const, value: platform === 'android' ? toContentUri(file) : toUri(file), name };
  });
  const forFiles = app.share(shared);
  await forFiles.press('周可');
  await forFiles.press('发送');
  await forFiles.waitFor('its end', () => forFiles.phone.hasEnded);
  // Keys and values of an object come in the same order, so this also checks that the files go out
  // in the order in which they were shared.
  assert.deepEqual(forFiles.phone.uploaded, Object.values(types));
  // The copies that an iOS window was given must be gone once they are sent.
  assert.deepEqual(readdirSync(path.join(app.phone.storage.folder, 'tmp')), []);
  forFiles.phone.close();
  await app.see('100%.pdf');
  await app.waitFor('the end of the uploads', () => !app.phone.screen.find('room-upload'));
  app.phone.close();
}

/** Records two voice messages and hears them, through headphones too. */
async function listen(platform: Platform) {
  // Of its own: the other phone would record in the same room.
  const { url, stop } = await startServer();
  const user = new User({ platform, server: url });
  const { sound, screen, storage } = user.phone;
  const isVoice = ({ props }: View) => props.testID === 'voice-message';
  /** The microphone may take its time to open, and only what lasts for two seconds counts. */
  const speak = async () => {
    const lastsEnough = () => {
      const sign = screen.find('messagebox-recording');
      // The sign's text ends in the seconds: a last digit of 1 isn't enough yet, 2 is.
      return !!sign && /[2-9]$/.test(screen.textOf(sign));
    };
    // The end of the hold hangs on the time shown and not on a fixed pause, since the recording
    // may begin late.
    await screen.hold(await user.see('messagebox-record-button'), () =>
      user.waitFor('two seconds', lastsEnough),
    );
  };
  // The count is the number of voice messages there should be after this one. The same number of
  // files must lie in cache/media, so a sound downloaded twice under two names would show.
  const record = async (count: number) => {
    await speak();
    await user.waitFor('the voice message', () => screen.views().filter(isVoice).length === count);
    const downloads = path.join(storage.folder, 'cache/media');
    await user.waitFor('its sound', () => existsSync(downloads) && readdirSync(downloads).length === count);
    await user.waitFor('the end of its download', () => !screen.find('请稍等'));
  };
  const play = async (index: number) => {
    // The index follows the order of the views on the screen.
    await screen.press(screen.views().filter(isVoice)[index]!);
    await user.waitFor('the voice', () => sound.heard().length === 1);
  };

  await user.logIn();
  await user.press('苏晴');
  await user.press('messagebox-toggle-record');
  await record(1);
  await play(0);
  // The microphone would hear it.
  await record(2);
  // The first message was still playing when the second recording began, and recording must have
  // stopped it.
  assert.equal(sound.heard().length, 0);
  // Once the recording is over, the app has to give the sound back, so that music from elsewhere
  // can go on.
  if (platform === 'ios') await user.waitFor('the music of another app', () => !sound.isOurs());

  await play(0);
  await play(1);
  // Playing the second message must replace the first: one voice is heard, and no idle player is
  // left behind.
  assert.equal(sound.countPlayers(), 1);
  if (platform === 'ios') sound.unplugHeadphones();
  sound.leave();
  sound.comeBack();
  // Neither pulled headphones nor a return to the app may start the voice again by itself.
  assert.deepEqual(sound.heard(), []);
  if (platform === 'android') {
    // With the microphone in other hands the user gets a message to confirm, and the number of
    // voice messages stays at two.
    sound.takeMicrophone();
    await speak();
    await user.see('OK');
    assert.equal(screen.views().filter(isVoice).length, 2);
  }
  user.phone.close();
  await stop();
}

/** Each notification opens its room once, and what a server has counted on the app's icon goes. */
async function openNotifications(platform: Platform, server: string) {
  const user = new User({ platform, server });
  await user.logIn();
  // Set from outside, as if the server had counted while the app was closed.
  user.phone.storage.badge = 3;
  user.restart();
  await user.see('room-list-view');
  if (platform === 'ios') await user.waitFor('the icon without a number', () => !user.phone.storage.badge);

  const { host } = new URL(server);
  const { phone } = user;
  const open = async (username: string, name: string) => {
    phone.openNotification(notify(platform, host, username));
    await user.see('messagebox-input');
    await user.see(name);
  };
  await open('fanghai', '方海');
  await user.press('header-back');
  // The room was left by hand, so no redraw may open it again from the old notification.
  for (const order of ORDERS) await phone.drawAnew(order);
  await user.see('room-list-view');
  await user.waitFor('the list alone', () => !phone.screen.find('messagebox-input'));
  // As long as another one would take to open.
  await wait(1000);
  user.check();
  // That nothing opens can't be waited for, so the check comes after the pause above.
  assert.ok(!phone.screen.find('messagebox-input'));
  phone.close();
}

/** A tablet with a keyboard. */
async function pressKeys(platform: Platform, server: string) {
  const user = new User({ platform, server, isTablet: true });
  const text = `Typed on ${platform}`;
  await user.logIn();
  for (const order of ORDERS) await user.phone.drawAnew(order);
  await user.see('方海');
  // The shortcut must open a room, because the message field is used right after it without a
  // press on the list.
  await user.pressKey('1', { command: true });
  await user.type('messagebox-input', text);
  // Android's text field answers Return by itself.
  if (platform === 'ios') await user.pressKey('\r');
  else user.phone.screen.event(await user.see('messagebox-input'), 'topSubmitEditing', { text });
  await user.see(text);
  await user.pressKey('p', { command: true });
  await user.see('settings-view');
  user.phone.close();
}

/** What the system ends, or the app itself, goes on where it was: nothing is lost, and nothing happens twice. */
async function comeBack(platform: Platform) {
  // Of its own: the account takes up another language.
  const { url, stop } = await startServer({ control: true });
  const user = new User({ platform, server: url });
  await user.logIn();
  const launchLink = `zentrel://room?host=${new URL(url).host}&path=direct/agent`;
  // Creating the conversation on the server yields the id of the room to which the link leads, and
  // the rule needs that id.
  const create = { as: 'demo', call: 'POST im.create', params: { username: 'agent' } };
  const { room } = await control(url, 'POST act', create);
  const call = `POST rooms.upload/${room.rid}`;
  // Without a number of times the rule holds back each upload to this room until the rules are
  // deleted.
  await control(url, 'POST rules', { rules: [{ call, delay: 600_000 }] });
  user.restart({ launchLink });
  await user.press('messagebox-actions');
  await user.press('messagebox-attach-photo');
  await user.see('share-view');
  await user.press('发送');
  await user.waitFor('the upload', () => user.phone.requests.some((each) => each.includes('rooms.upload')));

  // The phone finishes it alone, after its user has come back.
  user.restart();
  const sent = path.join(user.phone.storage.folder, 'cache/uploads');
  const findSent = () => (existsSync(sent) ? readdirSync(sent) : []);
  // Sets the files back to 1970, so that what the first upload has left counts as old. The last
  // wait of this journey expects the folder to be empty. Android writes no such files, and there
  // the loop has nothing to do.
  for (const name of findSent()) utimesSync(path.join(sent, name), 0, 0);
  await user.press('苏晴');
  // The offer to try again is seen but not pressed: once the rules are gone, the picture must
  // appear without it.
  await user.see('重试');
  await control(url, 'DELETE rules');
  await user.see('message-image');
  await user.waitFor('the end of the upload', () => !user.phone.screen.find('room-upload'));

  user.restart({ launchLink });
  await user.press('header-back');
  await user.press('我的');
  await user.press('设置');
  await user.press('settings-view-language');
  await user.press('language-view-ar');
  await user.waitFor('the restart', () => user.phone.hasRestarted);
  // The app has restarted itself for the new language, and the system gives it the same link
  // again. That link has been followed already, so the list must show.
  user.restart({ launchLink });
  await user.see('room-list-view');
  await user.waitFor('the login', () =>
    user.phone.requests.some((call) => call.includes('subscriptions.get')),
  );
  // The pause begins after the login, when a room opened by the link would still have time to
  // appear.
  await wait(1000);
  assert.ok(!user.phone.screen.find('messagebox-input'));
  await user.waitFor('room for more', () => !findSent().length);
  user.phone.close();
  await stop();
}

/** The screen lock covers the share window too, and wrong passcodes count in both. */
async function unlock(platform: Platform, server: string) {
  // Since this phone doesn't recognise its user, the lock has to be opened with the passcode.
  const user = new User({ platform, server, isTablet: true, recognisesUser: false });
  // The question stands however often the system draws the app anew.
  const keepAsking = async (question: string) => {
    for (const order of ORDERS) {
      await user.phone.drawAnew(order);
      await user.see(question);
    }
  };
  await user.logIn();
  // The redraws happen while the new passcode is asked for, before anything is typed.
  await lockChats(user, () => keepAsking('请输入新密码'));
  await openLockSettings(user);
  await user.see('修改通关密码');

  user.phone.leave();
  // The clock is moved while the app is away, so that the lock falls due at the return.
  passHours(user, 1);
  user.phone.comeBack();
  await keepAsking('screen-lock');
  await typeWithThumbs(user, PASSCODE);
  await user.waitFor('the open app', () => !user.phone.screen.find('screen-lock'));
  await openLockSettings(user);
  await user.see('修改通关密码');

  const window = user.share([{ type: 'text', value: 'Shared' }]);
  // Hours count from the real time and don't add up. The app was unlocked at one hour, so in a
  // window at two hours another hour has passed and the lock is due.
  passHours(window, 2);
  await window.see('screen-lock');
  // Runs from 1 to 5, so five wrong passcodes are typed. Each must be cleared from the keypad
  // before the next begins, or digits would run together.
  for (let entry = 1; entry < 6; entry++) {
    await typePasscode(window, '246801');
    await window.waitFor('an empty keypad', () => window.phone.screen.find('0/6'));
  }
  if (platform === 'ios') {
    // Neither a swipe nor a key leads back to the other app.
    assert.ok(!window.phone.isCovered);
    // The lock needs a way out of its own, and closing it must end the window.
    await window.press('screen-lock-close');
    await window.waitFor('its end', () => window.phone.hasEnded);
  }
  window.phone.close();

  user.restart();
  passHours(user, 2);
  await user.see('screen-lock');
  passHours(user, 0);
  // The sixth wrong passcode, though the first in the app itself: it locks because the five from
  // the share window count as well.
  await typePasscode(user, '246801');
  await user.see('App 已锁定');
  user.phone.close();
}

/** Removed and installed anew, the app knows nobody, though iOS kept its secrets. */
async function reinstall(platform: Platform, server: string) {
  const user = new User({ platform, server });
  await user.logIn();
  const { secrets } = user.phone.storage;
  user.phone.close();
  // Everything in the storage is new but the secrets. If the app trusted these alone, it would
  // skip the first question and show the old account.
  const anew = new User({ platform, server, storage: { ...createStorage(), secrets } });
  await anew.see('同意并继续');
  anew.phone.close();
}

/** An update that must be, whose first download breaks off. */
async function update(platform: Platform) {
  const { url, stop } = await startServer({ control: true });
  // One cut makes the first download fail, so the user is offered another try, and the second must
  // arrive whole.
  await control(url, 'POST app', { version: '99.0.1', force: true, cuts: 1 });
  const user = new User({ platform, server: url });
  await user.press('同意并继续');
  await user.press('立即更新');
  await user.press('重试');
  await user.press('立即安装');
  await user.waitFor('the installer', () => user.phone.handedOver?.endsWith('.apk'));
  user.phone.close();
  await stop();
}

/**
 * Who logs out leaves nobody a way in: neither by a document that other apps have seen, nor where the server can't be told. The
 * phone tells it with the next connection, also after a restart, and whoever logs in meanwhile finds the phone their own.
 */
async function leave(platform: Platform) {
  const { url, stop } = await startServer({ control: true });
  const user = new User({ platform, server: url });
  await user.logIn();
  await user.press('周可');
  await user.press('messagebox-actions');
  await user.press('messagebox-attach-file');
  await user.see('share-view');
  await user.press('发送');
  await user.see('message-attachment');
  await user.waitFor('the end of the upload', () => !user.phone.screen.find('room-upload'));
  await user.press('[年度] 报告|100%.pdf');
  await user.waitFor('another app with the document', () => user.phone.handedOver?.endsWith('.pdf'));
  // The document has to leave through handedOver alone, and opened must stay unset.
  assert.equal(user.phone.opened, undefined);
  // This draft must not be there for the next person who logs in; the end of the journey looks for
  // it.
  await user.type('messagebox-input', 'Half written');
  await user.press('header-back');

  const log: { call: string; params: { value: string }; headers: Record<string, string> }[] = await control(
    url,
    'GET log',
  );
  // The token and the session are taken from the app's own request, before the logout, as the
  // phone will have forgotten them afterwards.
  const { params, headers } = log.find(({ call }) => call === 'POST push.token')!;
  // Asks the server with the old session's headers, so it tells whether the server still accepts
  // them, whatever the phone believes.
  const isLoggedIn = async () => {
    const login = { 'X-Auth-Token': headers['x-auth-token']!, 'X-User-Id': headers['x-user-id']! };
    return (await fetch(`${url}/api/v1/subscriptions.get`, { headers: login })).ok;
  };

  // The system ends a window at any time, with what another app has handed over.
  const { folder } = user.phone.storage;
  const picture = path.join(folder, 'picked', 'picture.jpg');
  writeFileSync(picture, 'content');
  const window = user.share([{ type: 'media', value: toUri(picture), name: 'picture.jpg' }]);
  await window.see('周可');
  // Closed before anything was sent, the window leaves its picture behind in the folder for kept
  // files, where exactly one entry is expected.
  window.phone.close();
  const kept = path.join(folder, platform === 'ios' ? 'group' : 'files', 'kept');
  assert.equal(readdirSync(kept).length, 1);

  user.phone.showsNotifications = true;
  // From here on the server can't hear of the logout, so the phone has to do its part alone.
  user.phone.loseNetwork();
  await user.press('我的');
  await user.press('profile-view-logout-other-locations');
  await user.see('取消');
  await user.press('退出登录');
  await user.waitFor('the end of the notifications', () => !user.phone.showsNotifications);
  await user.see('重试');
  // The session still lives on the server, which shows that the logout really went untold, while
  // the kept picture is already gone from the phone.
  assert.ok(await isLoggedIn());
  assert.deepEqual(readdirSync(kept), []);

  user.restart();
  await user.enter('second');
  // The same conversation, from the other side.
  await user.press('林晓舟');
  const field = await user.see('messagebox-input');
  // Tries to remove a push token in a user's name and gives true if the server reports no error,
  // which means that the token was registered for that user.
  const stopNotifying = async (as: string, token?: string) => {
    const act = { as, call: 'DELETE push.token', params: { token } };
    return !/error/.test(JSON.stringify(await control(url, 'POST act', act)));
  };
  // Comes true when the phone has told the server of the earlier logout, although somebody else is
  // logged in by now.
  await user.waitFor('the end of the session', async () => !(await isLoggedIn()));
  // An error is wanted here: the first user's token must already be gone.
  assert.ok(!(await stopNotifying('demo', params.value)));
  // Asked again until it succeeds, since the new registration may take a moment. Success also
  // removes the token, so nothing after this can count on notifications.
  await user.waitFor('notifications for the next one', () =>
    stopNotifying('second', user.phone.storage.pushToken),
  );
  // The first user's half-written text must not show in the same conversation.
  assert.equal(user.phone.screen.read(field), '');
  user.phone.close();
  await stop();
}

type Job = { name: string; run: () => Promise<void> };

async function main() {
  // Comes before everything else, because the phones and the compile jobs need the built scripts.
  buildPhones();
  const { url, stop } = await startServer();
  const walks = (platform: Platform): Job[] => [
    { name: `${platform}, walk`, run: () => walk(platform, url) },
    { name: `${platform}, first start`, run: () => allowNetwork(platform, url) },
    { name: `${platform}, files`, run: () => sendFiles(platform) },
    { name: `${platform}, writing`, run: () => write(platform, url) },
    { name: `${platform}, drawn anew`, run: () => drawAnew(platform, url) },
    { name: `${platform}, share window`, run: () => share(platform, url) },
    { name: `${platform}, coming back`, run: () => comeBack(platform) },
    { name: `${platform}, logout`, run: () => leave(platform) },
    { name: `${platform}, voice`, run: () => listen(platform) },
    { name: `${platform}, notifications`, run: () => openNotifications(platform, url) },
    { name: `${platform}, screen lock`, run: () => unlock(platform, url) },
    { name: `${platform}, fingerprint`, run: () => recognise(platform, url) },
    { name: `${platform}, full phone`, run: () => fillPhone(platform, url) },
    { name: `${platform}, lost line`, run: () => loseLine(platform) },
    { name: `${platform}, keyboard`, run: () => pressKeys(platform, url) },
    platform === 'android'
      ? { name: 'android, update', run: () => update(platform) }
      : { name: 'ios, reinstalled', run: () => reinstall(platform, url) },
  ];
  // The first argument picks jobs by a part of their name: voice runs that journey on each
  // platform, and "ios, voice" on one.
  const [, , wanted = ''] = process.argv;
  const runInTurn = async (jobs: Job[]) => {
    for (const { name, run } of jobs) {
      if (!name.includes(wanted)) continue;
      const started = Date.now();
      try {
        await run();
        console.log(`${name}: passed (${Math.round((Date.now() - started) / 1000)} s)`);
      } catch (error) {
        console.error(`${name}: FAILED\n${(error as Error).message}\n`);
        // Sets the code without ending the process, so that the remaining jobs still run and are
        // reported.
        process.exitCode = 1;
      }
    }
  };
  // All phones share one thread: more of them at once would only wait for each other, and the apps give up on what waits.
  await Promise.all(
    PLATFORMS.flatMap((platform) => [
      runInTurn(walks(platform)),
      runInTurn([{ name: `${platform}, compiled for its engine`, run: () => compile(platform) }]),
    ]),
  );
  await stop();
  // A failed journey never reaches its own close and stop, and what it leaves open could keep the
  // process alive. Called without a number, exit uses the code set above.
  process.exit();
}

void main();

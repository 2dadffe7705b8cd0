import { Platform } from 'react-native';
import { playAudio } from '#/testing/nativeAudio';
import { called, calls, type Native, nativeModules, play, settle } from '#/testing/nativeModules';
import { playNotifications } from '#/testing/nativeNotifications';

let mockIsActive = true;
const mockActiveListeners: ((isActive: boolean) => void)[] = [];
jest.mock('../../appState', () => ({
  isAppActive: () => mockIsActive,
  onAppActive: (listener: (isActive: boolean) => void) => {
    mockActiveListeners.push(listener);
    return () => {};
  },
}));

/** The phone's disk: contents by address. A file that nobody has written holds `size` bytes. */
const disk = new Map<string, unknown>();
let sizes: number[] = [];

class NativeFile {
  constructor(readonly uri: string) {}
  validatePath() {}
  get size() {
    return sizes.shift() ?? 1000;
  }
  get exists() {
    return disk.has(this.uri);
  }
  async base64() {
    return `base64 of ${this.uri}`;
  }
  write(content: unknown, options: unknown) {
    disk.set(this.uri, content);
    calls.push(['File.write', this.uri, content, options]);
  }
  delete() {
    disk.delete(this.uri);
    calls.push(['File.delete', this.uri]);
  }
  open() {
    const data = disk.get(this.uri) as Buffer;
    return {
      offset: 0,
      size: data.length,
      readBytes(length: number) {
        return new Uint8Array(data.subarray(this.offset, this.offset + length));
      },
      writeBytes(bytes: Uint8Array) {
        data.set(bytes, this.offset);
      },
      close() {},
    };
  }
}
class NativeFolder extends NativeFile {
  createFile(name: string) {
    return { uri: `${this.uri}/${name}` };
  }
}

class NativeUpload {
  start(...args: unknown[]) {
    calls.push(['Upload.start', ...args]);
    return { status: 413, body: '{}', headers: {} };
  }
  addListener = () => ({ remove() {} });
  release() {}
}

nativeModules.FileSystem = {
  FileSystemFile: NativeFile,
  FileSystemDirectory: NativeFolder,
  FileSystemUploadTask: NativeUpload,
  FileSystemDownloadTask: class {},
  FileSystemWatcher: class {},
  cacheDirectory: 'file:///cache/',
  documentDirectory: 'file:///documents/',
};

beforeEach(() => {
  calls.length = 0;
  disk.clear();
  sizes = [];
  mockIsActive = true;
});

describe('photos and videos', () => {
  /** Draws pictures of a given size, and notes what is done to them. */
  function playManipulator(width: number, height: number) {
    const image = (size: { width: number; height: number }): object => ({
      ...size,
      release() {},
      saveAsync: async (options: unknown) => {
        calls.push(['Image.save', options]);
        return { uri: 'file:///cache/small.jpg', ...size };
      },
    });
    const context = (size: { width: number; height: number }) => {
      let now = size;
      const steps = {
        crop(box: { width: number; height: number }) {
          calls.push(['Image.crop', box]);
          now = { width: box.width, height: box.height };
          return steps;
        },
        resize(to: { width: number; height: number }) {
          calls.push(['Image.resize', to]);
          now = to;
          return steps;
        },
        rotate(degrees: number) {
          calls.push(['Image.rotate', degrees]);
          now = { width: now.height, height: now.width };
          return steps;
        },
        renderAsync: async () => image(now),
      };
      return steps;
    };
    nativeModules.ExpoImageManipulator = {
      manipulate: (source: string | { width: number; height: number }) =>
        context(typeof source === 'string' ? { width, height } : source),
    };
  }
  playManipulator(4000, 3000);
  const picked = { uri: 'file:///cache/picked.jpg', width: 4000, height: 3000, exif: { GPSLatitude: 51.5 } };
  play('ExponentImagePicker', {
    launchImageLibraryAsync: async ({ mediaTypes }: { mediaTypes: string[] }) => ({
      canceled: false,
      assets: [
        mediaTypes[0] === 'videos'
          ? { uri: 'file:///cache/clip.mp4', mimeType: 'video/quicktime', duration: 14_500 }
          : picked,
      ],
    }),
  });

  test('a picked photo is drawn anew, small enough, and both files go', async () => {
    const { mediaPicker } = require('./mediaPicker') as typeof import('./mediaPicker');
    sizes = [2_500_000, 1_900_000];
    expect(await mediaPicker.pickImage('library')).toEqual({
      base64: 'base64 of file:///cache/small.jpg',
      mime: 'image/jpeg',
      width: 2048,
      height: 1536,
    });
    expect(called('ExponentImagePicker.launchImageLibraryAsync')).toEqual([[{ mediaTypes: ['images'], quality: 1 }]]);
    expect(called('Image.save').map(([options]) => options)).toEqual([
      { format: 'jpeg', compress: 0.9 },
      { format: 'jpeg', compress: 0.8 },
    ]);
    expect(called('File.delete')).toEqual([
      ['file:///cache/small.jpg'],
      ['file:///cache/picked.jpg'],
      ['file:///cache/small.jpg'],
    ]);
  });

  test('several are picked at once, up to the limit', async () => {
    const { mediaPicker } = require('./mediaPicker') as typeof import('./mediaPicker');
    sizes = [1_000_000];
    expect(await mediaPicker.pickImages(3)).toMatchObject([{ mime: 'image/jpeg', width: 2048 }]);
    const [[options] = []] = called('ExponentImagePicker.launchImageLibraryAsync');
    expect(options).toMatchObject({ allowsMultipleSelection: true, selectionLimit: 3 });
  });

  test('a crop is given in pixels of the upright photo', async () => {
    const { mediaPicker } = require('./mediaPicker') as typeof import('./mediaPicker');
    const page = await mediaPicker.compressPhotoCropped('file:///page.jpg', 0.1, 0.25, 0.9, 0.75, 1600, 716_800);
    expect(called('Image.rotate')).toEqual([[90]]);
    expect(called('Image.crop')).toEqual([[{ originX: 300, originY: 1000, width: 2400, height: 2000 }]]);
    expect(page).toMatchObject({ uri: 'file:///cache/small.jpg', width: 1600, height: 1333 });
  });

  test('a video keeps its kind, its length in milliseconds and its size, and is sent without its place', async () => {
    const { mediaPicker } = require('./mediaPicker') as typeof import('./mediaPicker');
    const part = (kind: string, ...inside: (string | Buffer)[]) => {
      const length = Buffer.alloc(4);
      const content = Buffer.concat([length, Buffer.from(kind), ...inside.map((text) => Buffer.from(text))]);
      content.writeUInt32BE(content.length);
      return content;
    };
    const traces = [part('udta', 'Marisol'), part('udta', '+13.7563+100.5018/'), part('meta', 'Pixel 9')];
    const film = ([ofTrack, ...others]: (string | Buffer)[]) =>
      // The picture may hold the name of such a part.
      Buffer.concat([part('mdat', 'udta'), part('moov', part('trak', part('tkhd'), ofTrack ?? ''), ...others)]);
    const clip = film(traces);
    disk.set('file:///cache/clip.mp4', clip);
    sizes = [9_000_000];
    const video = await mediaPicker.pickVideo();
    expect(video).toEqual({
      uri: 'file:///cache/clip.mp4',
      mime: 'video/quicktime',
      durationMs: 14_500,
      sizeBytes: 9_000_000,
    });
    const answer = await mediaPicker.uploadVideo(
      'file:///cache/clip.mp4',
      'https://back.end/video',
      'Bearer s',
      'video/mp4',
    );
    expect(answer).toEqual({ status: 413, body: '{}' });
    const [[url, file, options]] = called('Upload.start') as [[string, NativeFile, object]];
    expect([url, file.uri]).toEqual(['https://back.end/video', 'file:///cache/clip.mp4']);
    expect(options).toMatchObject({
      httpMethod: 'POST',
      uploadType: 0,
      headers: { Authorization: 'Bearer s', 'Content-Type': 'video/mp4' },
    });
    expect(clip).toEqual(film(traces.map(({ length }) => part('free', Buffer.alloc(length - 8)))));
  });
});

test('the window is protected while a page asks for it and no allowance runs', async () => {
  play('ExpoScreenCapture', { preventScreenCapture: undefined, allowScreenCapture: undefined });
  play('ExpoKeepAwake', { activate: true, deactivate: true });
  const { secureScreen } = require('./secureScreen') as typeof import('./secureScreen');
  const changes = async () => {
    await settle();
    return calls.splice(0).map(([name]) => name);
  };
  secureScreen.setSecure(true);
  expect(await changes()).toEqual(['ExpoScreenCapture.preventScreenCapture']);
  secureScreen.setScreenshotsAllowed(true);
  expect(await changes()).toEqual(['ExpoScreenCapture.allowScreenCapture']);
  secureScreen.setAppScreenshotsAllowed(true);
  secureScreen.setScreenshotsAllowed(false);
  expect(await changes()).toEqual([]);
  secureScreen.setAppScreenshotsAllowed(false);
  secureScreen.setSecure(false);
  secureScreen.setSecure(true);
  expect(await changes()).toEqual(['ExpoScreenCapture.preventScreenCapture']);
  // A new window begins without protection.
  for (const listener of mockActiveListeners) listener(true);
  expect(await changes()).toEqual(['ExpoScreenCapture.preventScreenCapture']);
  secureScreen.setSecure(false);
  expect(await changes()).toEqual(['ExpoScreenCapture.allowScreenCapture']);

  secureScreen.setKeepScreenOn(true);
  secureScreen.setKeepScreenOn(false);
  expect(await changes()).toEqual(['ExpoKeepAwake.activate', 'ExpoKeepAwake.deactivate']);
});

test('a card is shared as a file that stays; a shared text is taken once', async () => {
  let shared = [{ value: 'call 07700 900123', shareType: 'text', mimeType: 'text/plain' }];
  play('ExpoSharing', {
    shareAsync: undefined,
    getSharedPayloads: () => shared,
    clearSharedPayloads: () => {
      shared = [];
    },
  });
  const { shareCard, shareIntake } = require('./sharing') as typeof import('./sharing');
  await shareCard.sharePng('iVBO');
  expect(called('File.write')).toEqual([['file:///cache/warning-card.png', 'iVBO', { encoding: 'base64' }]]);
  expect(called('ExpoSharing.shareAsync')).toEqual([['file:///cache/warning-card.png', { mimeType: 'image/png' }]]);
  expect(called('File.delete')).toEqual([]);

  expect(await shareIntake.getInitialShare()).toBe('call 07700 900123');
  expect(await shareIntake.getInitialShare()).toBeNull();
});

test('a photo goes into the gallery by a file that does not stay', async () => {
  const create = jest.fn(async (uri: string) => ({ id: uri, wasThere: disk.has(uri) }));
  nativeModules.ExpoMediaLibraryNext = {
    Asset: Object.assign(class {}, { create }),
    Album: class {},
    Query: class {},
  };
  const { photoSave } = require('./photoSave') as typeof import('./photoSave');
  await photoSave.save('image/png', 'iVBO');
  const [uri] = create.mock.calls[0] as [string];
  expect(uri).toMatch(/^file:\/\/\/cache\/kestrava-\d+\.png$/);
  await expect(create.mock.results[0]?.value).resolves.toMatchObject({ wasThere: true });
  expect(disk.size).toBe(0);
});

test('on Android 10 the user chooses the folder for a photo, since the library may not write there', async () => {
  jest.spyOn(Platform, 'Version', 'get').mockReturnValue(29);
  (nativeModules.FileSystem as Native).pickDirectoryAsync = async () => ({ uri: 'content://pictures' });
  const { photoSave } = require('./photoSave') as typeof import('./photoSave');
  await photoSave.save('image/jpeg', '/9j/');
  expect([...disk]).toEqual([[expect.stringMatching(/^content:.*kestrava-\d+\.jpg$/), '/9j/']]);
  jest.restoreAllMocks();
});

test('voices are recorded into a file that goes', async () => {
  playAudio();
  const { voiceNote } = require('./voiceNote') as typeof import('./voiceNote');
  await voiceNote.start();
  expect(called('Recorder.prepare')[0]?.[0]).toMatchObject({
    extension: '.m4a',
    outputFormat: 'mpeg4',
    audioEncoder: 'aac',
    numberOfChannels: 1,
    bitRate: 32_000,
  });
  expect(await voiceNote.stop()).toEqual({
    mime: 'audio/mp4',
    b64: 'base64 of file:///cache/Audio/note.m4a',
    durationMs: 1234,
  });
  expect(called('File.delete')).toEqual([['file:///cache/Audio/note.m4a']]);
});

describe('notifications', () => {
  const phone = playNotifications();
  test('a check-in shows when it ends and a button for help, but neither address nor token', async () => {
    const { panicNotification } = require('./panicNotification') as typeof import('./panicNotification');
    const { provideTexts } = require('../notificationTexts') as typeof import('../notificationTexts');
    provideTexts(async (key, params) => (params ? `${key} ${JSON.stringify(params)}` : key));
    const due = new Date(2027, 0, 1, 21, 30).getTime();
    await panicNotification.showSession?.('c1', due, '14 Larkspur Gardens', 'secret-token', 'https://back.end');
    const content = phone.shown.get('checkin');
    expect(content).toMatchObject({ title: 'armed.title_running', sticky: true, autoDismiss: false });
    expect(content?.body).toMatch(/30/);
    expect(JSON.stringify(calls)).not.toMatch(/Larkspur|secret|back\.end/);
    expect(called('ExpoNotificationCategoriesModule.setNotificationCategoryAsync')[0]).toMatchObject([
      content?.categoryIdentifier,
      [{ identifier: 'help', buttonTitle: 'armed.raise_now' }],
    ]);
    await panicNotification.hideSession?.();
    expect(phone.shown.size).toBe(0);

    const data = content?.data ?? {};
    expect(data).not.toHaveProperty('type');
    phone.answer(data);
    expect(await panicNotification.consumeLaunchAction?.()).toBe('armed');
    expect(await panicNotification.consumeLaunchAction?.()).toBeNull();
    phone.answer(data, 'help');
    expect(await panicNotification.consumeLaunchAction?.()).toBe('help');
    await panicNotification.showNudge?.(4);
    expect(phone.shown.get('nudge')).toMatchObject({ title: 'push.checkin_nudge_title {"minsLeft":4}', sticky: false });

    // A tapped alarm is not taken from those who follow it.
    phone.answer({ type: 'alarm', alarm_id: 'a1' });
    expect(await panicNotification.consumeLaunchAction?.()).toBeNull();
    expect(phone.latest).not.toBeNull();
  });

  test('whoever starts a check-in is asked whether the phone may show its notifications', async () => {
    const { panicNotification } = require('./panicNotification') as typeof import('./panicNotification');
    expect(await panicNotification.ensureFullScreenIntentPermission?.()).toBe('granted');
  });

  test('a call rings while the app is away, and what was pressed reaches the messenger once', async () => {
    const { incomingCall, onCallEvent } = require('./incomingCall') as typeof import('./incomingCall');
    mockIsActive = false;
    await incomingCall.showIncomingCall('call-1', 'ploy');
    const { data = {}, channelId = '' } = phone.shown.get('call') ?? {};
    expect(phone.channels.get(channelId)).toMatchObject({ importance: 7, sound: 'incoming_call.wav' });

    phone.answer(data, 'accept');
    expect(await incomingCall.peekPendingCall()).toEqual({ cid: 'call-1' });
    const heard = jest.fn();
    const stop = onCallEvent(heard);
    expect(await incomingCall.getInitialCall()).toEqual({ cid: 'call-1', from: 'ploy' });
    expect(await incomingCall.getInitialCall()).toBeNull();
    incomingCall.flushActions();
    incomingCall.flushActions();
    expect(heard.mock.calls).toEqual([[{ cid: 'call-1', action: 'accept' }]]);

    incomingCall.updateCall('call-1', 'connected');
    await settle();
    expect(phone.shown.has('call')).toBe(false);

    // Where the messenger runs, it hears of a "Decline" and tells the caller.
    phone.answer(data, 'decline');
    expect(heard).toHaveBeenLastCalledWith({ cid: 'call-1', action: 'decline' });
    expect(await incomingCall.peekPendingCall()).toBeNull();

    // The phone has ended the app's page, but not the script.
    stop();
    phone.answer(data, 'accept');
    expect(await incomingCall.peekPendingCall()).toEqual({ cid: 'call-1' });
  });
});

test('the phone names itself, its maker and the colour of its window', async () => {
  Object.assign(nativeModules, {
    ExpoDevice: { manufacturer: 'Google', modelName: 'Pixel 9' },
  });
  play('ExpoSystemUI', { setBackgroundColorAsync: undefined });
  const { appBackground, deviceInfo, emergencySettings } = require('./device') as typeof import('./device');
  expect({ ...deviceInfo }).toEqual({ deviceId: 'a1b2', label: 'Google Pixel 9', platform: 'android' });
  expect(await emergencySettings.open()).toEqual({ opened: false, manufacturer: 'Google' });
  appBackground.setColor?.('#17141c');
  await settle();
  expect(called('ExpoSystemUI.setBackgroundColorAsync')).toHaveLength(1);
});

test('the lock asks for strong biometrics, and takes no phone code instead', async () => {
  let result: object = { success: true };
  play('ExpoLocalAuthentication', { authenticateAsync: async () => result });
  const { credentials } = require('../../credentials') as typeof import('../../credentials');
  const prompt = { title: 'Unlock Kestrava', cancel: 'Use PIN instead' };
  expect(await credentials.confirm(prompt)).toBe(true);
  expect(called('ExpoLocalAuthentication.authenticateAsync')).toMatchObject([
    [
      {
        promptMessage: 'Unlock Kestrava',
        cancelLabel: 'Use PIN instead',
        biometricsSecurityLevel: 'strong',
        disableDeviceFallback: true,
      },
    ],
  ]);
  result = { success: false, error: 'user_cancel' };
  expect(await credentials.confirm(prompt)).toBe(false);
});

import { phone, phoneSide } from '../phone.web';
import { isCameraScripted, scriptedCamera } from '../scriptedCamera.web';
import * as callTones from './callTones.web';
import { compressPhoto, compressPhotoCropped } from './photoCompression.web';
import { pickImage, pickImages, pickVideo, uploadVideo } from './pickMedia.web';
import * as voiceRecorder from './voiceRecorder.web';

function deviceId() {
  const key = 'kestrava-device-id';
  const known = localStorage.getItem(key);
  if (known) return known;
  const fresh = crypto.randomUUID();
  localStorage.setItem(key, fresh);
  return fresh;
}

// biome-ignore lint/suspicious/noExplicitAny: each stand-in takes the arguments of its module's interface.
type StandIn = Record<string, string | ((...args: any[]) => unknown)>;

/**
 * What the browser answers for the app's own native modules where a plain "nothing" would not do. A module that is null
 * is missing on this phone.
 */
export const standIns: Record<string, StandIn | null> = {
  DeviceInfoNative: {
    get deviceId() {
      return deviceId();
    },
    label: 'Browser',
    platform: 'android',
  },
  // A browser cannot read what its own camera sees.
  IdCheck: isCameraScripted
    ? {
        analyseDocument: async () => scriptedCamera.document,
        analyseFace: async () => ({ faces: scriptedCamera.faces }),
      }
    : null,
  CallAudio: { ...callTones },
  MediaPicker: { compressPhoto, compressPhotoCropped, pickImage, pickImages, pickVideo, uploadVideo },
  PanicNotification: { consumeLaunchAction: () => phoneSide.takeLaunchAction() ?? null },
  PhoneHistory: {
    requestPermissions: async () => ({ sms: true, callLog: true }),
    recentNumbers: async () => phone.history,
  },
  PhotoSave: {
    save: async (mime: string, base64: string) => {
      const link = document.createElement('a');
      link.href = `data:${mime};base64,${base64}`;
      link.download = `kestrava.${mime.split('/')[1]}`;
      link.click();
    },
  },
  ShareIntake: { getInitialShare: () => window.phoneLaunch?.share ?? null },
  VoiceNote: { ...voiceRecorder },
};

import { callAudio } from './callAudio';
import { appBackground, deviceInfo, emergencySettings } from './device';
import { incomingCall, onCallEvent } from './incomingCall';
import { mediaPicker } from './mediaPicker';
import { panicNotification } from './panicNotification';
import { photoSave } from './photoSave';
import { secureScreen } from './secureScreen';
import { onSharedText, shareCard, shareIntake } from './sharing';
import { voiceNote } from './voiceNote';

/**
 * What the toolkit's own libraries do where one of the app's native modules is missing. Each library is loaded when it
 * is first used, as all modules are (`metro.config.js`). Nothing stands in for `IdCheck` and `PhoneHistory`.
 */
export const standIns: Record<string, object | undefined> = {
  AppBackground: appBackground,
  CallAudio: callAudio,
  DeviceInfoNative: deviceInfo,
  EmergencySettings: emergencySettings,
  IncomingCall: incomingCall,
  MediaPicker: mediaPicker,
  PanicNotification: panicNotification,
  PhotoSave: photoSave,
  SecureScreen: secureScreen,
  ShareCard: shareCard,
  ShareIntake: shareIntake,
  VoiceNote: voiceNote,
};

type Listen = (listener: (payload: unknown) => void) => () => void;

/** The events of these modules, by their names. */
export const standInEvents: Record<string, Listen | undefined> = {
  CaveoShareReceived: onSharedText,
  MessagesCallEvent: onCallEvent,
};

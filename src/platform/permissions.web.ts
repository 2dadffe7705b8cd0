import type { PermissionReason } from './permissions.types';
import { phoneSide } from './phone.web';

/** The browser asks by itself when the microphone is opened. */
export const requestMicrophone = async (reason: PermissionReason): Promise<boolean> => {
  phoneSide.record('Permissions', 'microphone', [reason]);
  return phoneSide.answerTo('Permissions', 'microphone', () => true) as boolean;
};

export const requestCamera = async (_reason: PermissionReason): Promise<boolean> => true;
export const requestPhotoSaving = async (_reason: PermissionReason): Promise<boolean> => true;

import { useState } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import type { ChatMedia } from '../core/media';
import { pickImage } from './pickPhoto';

export type Attachments = ReturnType<typeof useAttachments>;

/** Sends photos and voice notes to a thread, and keeps whether the next message opens only once. */
export function useAttachments(thread: string, send: (thread: string, media: ChatMedia, oneTime: boolean) => void) {
  const [isSheetOpen, setSheetOpen] = useState(false);
  const [isOneTime, setOneTime] = useState(false);

  const sendMedia = (media: ChatMedia, oneTime: boolean) => {
    if (thread) send(thread, media, oneTime);
  };
  const pick = async (source: 'camera' | 'library') => {
    if (!thread) return;
    const picked = await pickImage(source).catch(ignoreFailure);
    if (!picked) return;
    sendMedia(picked, isOneTime);
    setOneTime(false);
  };
  return { isSheetOpen, setSheetOpen, isOneTime, setOneTime, sendMedia, pick };
}

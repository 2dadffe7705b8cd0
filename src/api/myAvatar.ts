import { prefetchImage } from '#/platform/images';
import { mediaPicker } from '#/platform/native/mediaPicker';
import { storage } from '#/platform/storage';
import { createStore } from '#/store';
import { getMe, type UserProfile } from './account';
import { parseJson } from './http';

/** The signed-in user's own picture: one copy for the whole app, and one on the phone for the next start. */
export interface MyAvatarEntry {
  userId: string;
  photoUrl: string | null;
  avatarKey: string | null;
  photoStatus: string | null;
}

const KEY = 'kst_my_avatar';
const FRESH_MS = 60000;

/** Null while nothing is known. */
export const myAvatar = createStore<MyAvatarEntry | null>(null);
let touched = false;
let inFlight: { token: string; answer: Promise<UserProfile> } | null = null;
/** A new one begins at every sign-out: an answer still on its way then is nobody's any more. */
let era = {};
let lastFetch: { token: string; at: number } | null = null;

async function loadStored() {
  const stored = parseJson((await storage.get(KEY).catch(() => null)) ?? '') as MyAvatarEntry | null;
  if (touched || typeof stored?.userId !== 'string') return;
  if (stored.photoUrl) prefetchImage(stored.photoUrl);
  myAvatar.set(stored);
}
void loadStored();

const isSame = (a: MyAvatarEntry, b: MyAvatarEntry) =>
  a.userId === b.userId && a.photoUrl === b.photoUrl && a.avatarKey === b.avatarKey && a.photoStatus === b.photoStatus;

export function setMyAvatar(next: MyAvatarEntry) {
  touched = true;
  const entry = myAvatar.get();
  if (entry && isSame(entry, next)) return;
  if (next.photoUrl && next.photoUrl !== entry?.photoUrl) prefetchImage(next.photoUrl);
  myAvatar.set(next);
  storage.set(KEY, JSON.stringify(next)).catch(() => {});
}

export function patchMyAvatar(userId: string, changes: Partial<Omit<MyAvatarEntry, 'userId'>>) {
  const blank: MyAvatarEntry = { userId, photoUrl: null, avatarKey: null, photoStatus: null };
  const entry = myAvatar.get();
  setMyAvatar({ ...(entry?.userId === userId ? entry : blank), ...changes });
}

export function clearMyAvatar() {
  touched = true;
  era = {};
  if (!myAvatar.get()) return;
  myAvatar.set(null);
  storage.remove(KEY).catch(() => {});
}

/** True when this session's answer is too young to ask again. */
export const isMyAvatarFresh = (token: string | null) =>
  lastFetch?.token === token && Date.now() - lastFetch.at < FRESH_MS;

export async function refreshMyAvatar(token: string | null, userId: string | undefined) {
  if (!token || !userId) return;
  if (inFlight?.token !== token) inFlight = { token, answer: getMe(token) };
  const request = inFlight;
  const mine = era;
  try {
    const { avatarUrl, avatarKey, avatarPhotoStatus } = await request.answer;
    if (era !== mine) return;
    lastFetch = { token, at: Date.now() };
    setMyAvatar({
      userId,
      photoUrl: avatarUrl ?? null,
      avatarKey: avatarKey ?? null,
      photoStatus: avatarPhotoStatus ?? null,
    });
  } catch {
    // The picture that is shown stays.
  } finally {
    if (inFlight === request) inFlight = null;
  }
}

/** Lets the user choose a photo. Resolves with null when none was chosen. */
export async function pickAvatarPhoto(source: 'library' | 'camera' = 'library') {
  const image = await mediaPicker.pickImage?.(source);
  return image?.base64 ? { base64: image.base64, mime: image.mime ?? 'image/jpeg' } : null;
}

import { ignoreFailure, inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { prefetchImage } from '#/platform/images';
import { mediaPicker } from '#/platform/native/mediaPicker';
import { storage } from '#/platform/storage';
import { type AvatarPhoto, getMe, removeAvatarPhoto, type UserProfile, uploadAvatarPhoto } from './account';
import { parseJson } from './http';
import type { Change } from './outcome';
import { onSessionLeft } from './sessionLeft';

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
/** Replaced at every sign-out, so that answers of an earlier session are ignored. */
let session = {};
/** Replaced at every change of the entry, so that answers requested before it are ignored. */
let turn = {};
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
  inBackground(storage.set(KEY, JSON.stringify(next)));
}

export function patchMyAvatar(userId: string, changes: Partial<Omit<MyAvatarEntry, 'userId'>>) {
  // Answers that were asked for before this change are older than it.
  turn = {};
  const blank: MyAvatarEntry = { userId, photoUrl: null, avatarKey: null, photoStatus: null };
  const entry = myAvatar.get();
  setMyAvatar({ ...(entry?.userId === userId ? entry : blank), ...changes });
}

function clearMyAvatar() {
  touched = true;
  session = {};
  turn = {};
  myAvatar.set(null);
}
onSessionLeft(clearMyAvatar);

/** An image's address that is no text ends the app on a phone. */
const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

/** True while this session's last answer is recent enough. */
export const isMyAvatarFresh = (token: string | null) =>
  lastFetch?.token === token && Date.now() - lastFetch.at < FRESH_MS;

/** Reads the user's own account, and takes her picture from it. */
export async function loadProfile(token: string, userId: string): Promise<UserProfile> {
  const mine = turn;
  const profile = await getMe(token);
  if (turn === mine) {
    lastFetch = { token, at: Date.now() };
    setMyAvatar({
      userId,
      photoUrl: textOrNull(profile.avatarUrl),
      avatarKey: textOrNull(profile.avatarKey),
      photoStatus: textOrNull(profile.avatarPhotoStatus),
    });
  }
  return profile;
}

export async function refreshMyAvatar(token: string | null, userId: string | undefined) {
  if (!token || !userId) return;
  if (inFlight?.token !== token) inFlight = { token, answer: loadProfile(token, userId) };
  const request = inFlight;
  // After a failure the picture that is shown stays.
  await request.answer.catch(ignoreFailure);
  if (inFlight === request) inFlight = null;
}

/** Shows what an upload or a removal has come to, unless its user has signed out meanwhile. */
function shown(userId: string, change: Change<AvatarPhoto | null>, usualStatus: string): Change<AvatarPhoto | null> {
  const mine = session;
  const show = (photo: AvatarPhoto | null) => {
    const photoUrl = textOrNull(photo?.avatarUrl);
    if (session === mine) patchMyAvatar(userId, { photoUrl, photoStatus: photo?.avatarPhotoStatus ?? usualStatus });
    return photo;
  };
  return {
    send: () => change.send().then(show),
    async find() {
      const found = await change.find?.();
      return found ? show(found) : false;
    },
  };
}

export function uploadMyPhoto(token: string, userId: string, { base64, mime }: { base64: string; mime: string }) {
  const before = { avatarUrl: myAvatar.get()?.photoUrl ?? null };
  return shown(userId, uploadAvatarPhoto(token, before, base64, mime), 'pending');
}

export const removeMyPhoto = (token: string, userId: string) => shown(userId, removeAvatarPhoto(token), 'none');

/** Lets the user choose a photo. Resolves with null when none was chosen. */
export async function pickAvatarPhoto(source: 'library' | 'camera' = 'library') {
  const image = await mediaPicker.pickImage?.(source);
  return image?.base64 ? { base64: image.base64, mime: image.mime ?? 'image/jpeg' } : null;
}

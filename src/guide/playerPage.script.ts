import type { PlayerMessage } from './playerPage';

/** One language's video, and the language's name. */
interface Source {
  url: string;
  name: string;
}

/** The position and the play state from which a video continues once it has loaded. */
interface Loading {
  source: Source;
  at: number;
  playing: boolean;
  /** The video broke off, and loads again when play is tapped. */
  isBroken?: boolean;
}

declare global {
  interface Window {
    ReactNativeWebView?: { postMessage: (text: string) => void };
    /** The video that the page begins with. */
    firstSource: Source;
    /** Called when another page opens over the player, and when the app goes to the background. */
    __pause: () => void;
    __setSrc: (url: string, name?: string) => void;
  }
}

const $ = (id: string) => document.getElementById(id) as HTMLElement;
const video = $('video') as HTMLVideoElement;
const post = (message: PlayerMessage) => window.ReactNativeWebView?.postMessage(JSON.stringify(message));

/** The source whose video has loaded last, and how long that is. */
let known: Source | null = null;
let length = 0;
/** What is loading, or broke off: the element itself loses position and play state until a new video has loaded. */
let next: Loading | null = null;
let hasPlayed30 = false;
let hiding: ReturnType<typeof setTimeout> | undefined;

const position = () => (next ? next.at : video.currentTime || 0);
const isPlaying = () => (next ? next.playing : !video.paused);
const clock = (time: number) => `${Math.floor(time / 60)}:${String(Math.floor(time) % 60).padStart(2, '0')}`;

function paint() {
  $('at').textContent = clock(position());
  $('length').textContent = clock(length);
  $('fill').style.width = length ? `${(100 * position()) / length}%` : '0';
  $('play').textContent = isPlaying() ? '\u275A\u275A' : '\u25B6';
  $('play').setAttribute('aria-label', isPlaying() ? 'Pause' : 'Play');
}

function armHiding() {
  clearTimeout(hiding);
  if (isPlaying()) hiding = setTimeout(() => setOpen(false), 3000);
}

function setOpen(isOpen: boolean) {
  document.body.classList.toggle('open', isOpen);
  if (isOpen) armHiding();
  else clearTimeout(hiding);
}

const setWaiting = (isWaiting: boolean) => document.body.classList.toggle('waiting', isWaiting);

function load(source: Source, at: number, playing: boolean) {
  next = { source, at, playing };
  $('name').textContent = source.name;
  setWaiting(true);
  video.src = source.url;
  paint();
}

function play() {
  // Where the platform lets nothing play by itself, the play button waits for a tap.
  video.play().catch(rest);
}

function rest() {
  if (!next) halt();
}

function halt() {
  paint();
  setWaiting(false);
  post({ type: 'wake', on: false });
  setOpen(true);
}

function seek(time: number) {
  if (next) next.at = time;
  else video.currentTime = time;
  paint();
}

function togglePlaying() {
  if (next?.isBroken) load(next.source, next.at, true);
  else if (next) next.playing = !next.playing;
  else if (video.paused) play();
  else video.pause();
  paint();
}

video.onloadedmetadata = () => {
  length = video.duration || 0;
  if (next) {
    const { source, at, playing } = next;
    known = source;
    next = null;
    video.currentTime = at;
    // At its very end, playing would begin at 0:00 again.
    if (playing && at < length) play();
    else setWaiting(false);
  }
  paint();
};
video.ontimeupdate = () => {
  if (next) return;
  paint();
  if (hasPlayed30 || video.currentTime < 30) return;
  hasPlayed30 = true;
  post({ type: 'played30' });
};
video.onplay = paint;
video.onwaiting = () => setWaiting(true);
video.onseeked = () => video.paused && setWaiting(false);
video.onplaying = () => {
  setWaiting(false);
  paint();
  post({ type: 'wake', on: true });
  if (document.body.classList.contains('open')) armHiding();
};
video.onpause = rest;
video.onended = rest;
video.onerror = () => {
  if (!known) return post({ type: 'failed' });
  const { source, at, playing } = next ?? { source: known, at: position(), playing: false };
  if (source !== known) {
    post({ type: 'failed', name: known.name });
    return load(known, at, playing);
  }
  next = { source, at, playing: false, isBroken: true };
  halt();
};

const toggleOpen = () => setOpen(!document.body.classList.contains('open'));
video.onclick = toggleOpen;
$('veil').onclick = toggleOpen;

const actions: Record<string, (event: MouseEvent) => void> = {
  close: () => post({ type: 'close' }),
  lang: () => post({ type: 'lang' }),
  play: togglePlaying,
  back: () => seek(Math.max(0, position() - 10)),
  forward: () => seek(Math.min(length, position() + 10)),
  track: ({ clientX }) => {
    const { left, width } = $('track').getBoundingClientRect();
    if (length) seek(length * Math.min(1, Math.max(0, (clientX - left) / width)));
  },
};
for (const [id, act] of Object.entries(actions)) {
  $(id).onclick = (event) => {
    act(event);
    armHiding();
  };
}

window.__pause = () => {
  if (next) next.playing = false;
  else video.pause();
};
document.onvisibilitychange = () => document.hidden && window.__pause();
window.__setSrc = (url, name) => load({ url, name: name || ($('name').textContent ?? '') }, position(), isPlaying());
load(window.firstSource, 0, true);

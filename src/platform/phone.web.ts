import { createBackHandlers } from './backHandlers';
import { scriptedCamera } from './scriptedCamera.web';

/**
 * The phone that a browser plays. People who try the app and tests drive it through `window.phone`;
 * the phone's own form of the app has no such object.
 */
interface PhoneCall {
  module: string;
  method: string;
  args: unknown[];
}

type Biometrics = 'none' | 'pass' | 'cancel';

interface PhonePush {
  data: Record<string, string>;
  opened: boolean;
}

/** What launched the app, set before the page loads. */
export interface PhoneLaunch {
  push?: Record<string, string>;
  action?: string;
  link?: string;
  share?: string;
  /** The scripted camera takes the place of the computer's own, and the phone can read its pictures. */
  camera?: 'scripted';
  screenReader?: true;
}

interface PhoneEvents {
  push: PhonePush;
  link: string;
  /** An event of one of the app's own native modules. */
  native: { event: string; payload: unknown };
  active: boolean;
}

declare global {
  interface Window {
    phone: typeof phone;
    phoneLaunch?: PhoneLaunch;
  }
}

type Listener<Payload> = (payload: Payload) => void;

const listeners: { [Name in keyof PhoneEvents]: Set<Listener<PhoneEvents[Name]>> } = {
  push: new Set(),
  link: new Set(),
  native: new Set(),
  active: new Set(),
};
const backHandlers = createBackHandlers();
const answers = new Map<string, unknown[]>();
let active = true;
let launchAction = window.phoneLaunch?.action;

function emit<Name extends keyof PhoneEvents>(name: Name, payload: PhoneEvents[Name]) {
  for (const listener of [...listeners[name]]) listener(payload);
}

function setActive(next: boolean) {
  if (active === next) return;
  active = next;
  emit('active', next);
}

export const phone = {
  biometrics: 'none' as Biometrics,
  /** Who called and texted in the last 30 days, as the phone's own history has them. */
  history: [
    { number: '07700 900123', kind: 'sms', at: Date.now() - 25 * 60_000 },
    { number: '+44 7700 900999', kind: 'call', at: Date.now() - 3 * 3_600_000 },
    { number: '07700900456', kind: 'sms', at: Date.now() - 2 * 86_400_000 },
    { number: '020 7946 0111', kind: 'call', at: Date.now() - 9 * 86_400_000 },
  ],
  /** Every call of a native module, and every link, dialler, share sheet, toast and vibration. */
  calls: [] as PhoneCall[],
  camera: scriptedCamera,

  /** A push arrives, or the user taps it. */
  push: (data: Record<string, string>, { opened = false } = {}) => emit('push', { data, opened }),
  /** The native side records a launch action; the app reads it when it comes to the foreground. */
  action: (name: string) => {
    launchAction = name;
  },
  link: (url: string) => emit('link', url),
  share: (text: string) => emit('native', { event: 'CaveoShareReceived', payload: text }),
  /** Any other event of a native module. */
  emit: (event: string, payload?: unknown) => emit('native', { event, payload }),
  background: () => setActive(false),
  foreground: () => setActive(true),
  /** The hardware back button: the handler registered last answers first. */
  back: backHandlers.press,
  /** Opens a route of the main stack; the app puts its own way of doing that here. */
  navigate: (_route: string, _params?: object) => {},
  /** The same for the messenger's own stack, once the messenger has been opened. */
  navigateInMessenger: (_route: string, _params?: object) => {},
  /** What a native module answers next, in this order: `answer('PhoneHistory.recent', first, second)`. */
  answer: (method: string, ...results: unknown[]) => {
    answers.set(method, [...(answers.get(method) ?? []), ...results]);
  },
};

document.addEventListener('keydown', ({ key, isComposing }) => {
  if (key === 'Escape' && !isComposing) phone.back();
});

/** The side of the phone that the platform layer uses; a person driving it needs none of this. */
export const phoneSide = {
  get active() {
    return active;
  },
  on<Name extends keyof PhoneEvents>(name: Name, listener: Listener<PhoneEvents[Name]>) {
    listeners[name].add(listener);
    return () => {
      listeners[name].delete(listener);
    };
  },
  onBack: backHandlers.add,
  record(module: string, method: string, args: unknown[]) {
    phone.calls.push({ module, method, args });
  },
  /** The next answer that a test has laid ready, or the stand-in's own. */
  answerTo(module: string, method: string, otherwise: () => unknown) {
    const queue = answers.get(`${module}.${method}`);
    return queue?.length ? queue.shift() : otherwise();
  },
  takeLaunchAction() {
    const action = launchAction;
    launchAction = undefined;
    return action;
  },
};

window.phone = phone;

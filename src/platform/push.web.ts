import { config } from '#/base/config';
import { phoneSide } from './phone.web';
import type { PushClient, PushData } from './push.types';

let source: EventSource | null = null;

const KEY = 'kestrava-push-token';

/** The stand-in's push service reaches this page for as long as it is seen, and keeps what comes meanwhile. */
function listen() {
  const token = localStorage.getItem(KEY) ?? crypto.randomUUID();
  localStorage.setItem(KEY, token);
  if (!source && !document.hidden) {
    source = new EventSource(`${config.apiBaseUrl}/push/listen?token=${token}`);
    source.onmessage = ({ data }) => window.phone.push(JSON.parse(data) as PushData);
  }
  return token;
}

function stopListening() {
  source?.close();
  source = null;
}

// A browser opens six connections to a server at most. Those of hidden pages would leave none for the page in sight.
document.addEventListener('visibilitychange', () => {
  if (document.hidden) stopListening();
  else if (localStorage.getItem(KEY)) listen();
});

const onPush = (wanted: (opened: boolean) => boolean, listener: (data: PushData) => void) =>
  phoneSide.on('push', ({ data, opened }) => {
    if (wanted(opened)) listener(data);
  });

export const push: PushClient = {
  hasPermission: async () => phoneSide.answerTo('Push', 'hasPermission', () => true) as boolean,
  isRefusedForGood: async () => phoneSide.answerTo('Push', 'isRefusedForGood', () => false) as boolean,
  requestPermission: async () => phoneSide.answerTo('Push', 'requestPermission', () => true) as boolean,
  token: async () => listen(),
  onTokenRenewed: () => () => {},
  async giveUpToken() {
    if (phoneSide.answerTo('Push', 'giveUpToken', () => !navigator.onLine)) throw new Error('No connection');
    localStorage.removeItem(KEY);
    stopListening();
  },
  show: async (notification) => phoneSide.record('Push', 'show', [notification]),
  hideAll: async () => phoneSide.record('Push', 'hideAll', []),
  hide: async (alarmId) => phoneSide.record('Push', 'hide', [alarmId]),
  hideMessages: async (threadId) => phoneSide.record('Push', 'hideMessages', [threadId]),
  onReceived: (listener) => onPush((opened) => !opened && phoneSide.active, listener),
  onOpened: (listener) => onPush((opened) => opened, listener),
  launchData: async () => window.phoneLaunch?.push ?? null,
  forgetOpened() {},
  handleInBackground(handler) {
    onPush(
      (opened) => !opened && !phoneSide.active,
      (data) => void handler(data),
    );
  },
};

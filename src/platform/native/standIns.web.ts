import { phoneSide } from '../phone.web';

function deviceId() {
  const key = 'kestrava-device-id';
  const known = localStorage.getItem(key);
  if (known) return known;
  const fresh = crypto.randomUUID();
  localStorage.setItem(key, fresh);
  return fresh;
}

// biome-ignore lint/suspicious/noExplicitAny: each stand-in takes what its module's typed door passes.
type StandIn = Record<string, string | ((...args: any[]) => unknown)>;

/** What the browser answers for the app's own native modules where a plain "nothing" would not do. */
export const standIns: Record<string, StandIn> = {
  DeviceInfoNative: { deviceId: deviceId(), label: 'Browser', platform: 'android' },
  PanicNotification: { consumeLaunchAction: () => phoneSide.takeLaunchAction() ?? null },
  ShareIntake: { getInitialShare: () => window.phoneLaunch?.share ?? null },
};

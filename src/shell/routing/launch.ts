import { forgetLaunchData } from '../push/notifications';

const followed = new Set<string>();

/** Follows what launched the app once, even if the root is drawn anew or another user signs in. */
export function followLaunch(subject: string, follow: () => void) {
  if (followed.has(subject)) return;
  followed.add(subject);
  follow();
}

/** After "back" the phone may end the app's page while the script runs on: what opens the app then is another launch. */
export function endLaunch() {
  followed.clear();
  forgetLaunchData();
}

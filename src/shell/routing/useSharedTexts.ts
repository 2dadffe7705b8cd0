import { useEffect } from 'react';
import { getInitialShare, onShareReceived, routeRequests } from '#/navigation';

/** The text that launched the app is taken once, even if the root is drawn anew. */
let isLaunchTaken = false;

const open = (sharedText: string) =>
  routeRequests.ask({ route: 'CaveoShareResult', params: { sharedText }, asked: true });

/** Texts that other apps share into this one: looked up as soon as somebody is signed in. */
export function useSharedTexts() {
  useEffect(() => {
    if (!isLaunchTaken) {
      isLaunchTaken = true;
      void getInitialShare().then((text) => {
        if (text) open(text);
      });
    }
    return onShareReceived(open);
  }, []);
}

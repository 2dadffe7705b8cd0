import { useEffect } from 'react';
import { getInitialShare, onShareReceived, routeRequests } from '#/navigation';
import { followLaunch } from './launch';

const open = (sharedText: string) =>
  routeRequests.ask({ route: 'CaveoShareResult', params: { sharedText }, asked: true });

/** Texts that other apps share into this one: looked up as soon as somebody is signed in. */
export function useSharedTexts() {
  useEffect(() => {
    followLaunch('share', () => {
      void getInitialShare().then((text) => {
        if (text) open(text);
      });
    });
    return onShareReceived(open);
  }, []);
}

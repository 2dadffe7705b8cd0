import { ignoreFailure, inBackground } from '#/base/inBackground';
import { codeFromShareLink, routeRequests, SHARE_LINK_BASE, useMessagesTile } from '#/navigation';
import { launchLink, onLink } from '#/platform/links';
import { getInitialMessagePeer, onMessageNotification } from '../push/notifications';
import { useInSession } from './useInSession';

const open = (show: () => void) => routeRequests.ask({ route: 'Messages', show, asked: true });

/** Notifications of messages, and links with which people share their contact. */
export function useMessagesFromOutside() {
  const { openConversation, openWithShareCode } = useMessagesTile();
  const followPeer = (peer: string | null) => {
    if (peer) open(() => openConversation(peer));
  };
  const followLink = (link: string | null) => {
    const code = link?.startsWith(SHARE_LINK_BASE) ? codeFromShareLink(link) : null;
    if (code) open(() => openWithShareCode(code));
  };
  useInSession('messages', {
    atLaunch() {
      inBackground(getInitialMessagePeer().then(followPeer));
      launchLink().then(followLink, ignoreFailure);
    },
    whileRunning: () => [onMessageNotification(followPeer), onLink(followLink)],
  });
}

import { openChatStore } from '#/messenger/chat/store/chatStore';
import { records } from '#/messenger/core/recordStore';
import { fillChats } from '../fillChats';

declare global {
  interface Window {
    readChats(): Promise<number>;
  }
}

/** Fills the browser's own stores, then says how long reading them takes. */
window.readChats = async () => {
  await fillChats(records);
  const start = performance.now();
  const store = await openChatStore(records, 'me', Date.now);
  const taken = performance.now() - start;
  await store.close();
  return taken;
};

import { openChatStore } from '#/messenger/chat/store/chatStore';
import { records } from '#/messenger/core/recordStore';
import { type Filling, fillChats, fillOlderRecord, someRow } from '../fillChats';

declare global {
  interface Window {
    fillMessenger(account: string, threads: Record<string, number>): Promise<void>;
    fillChats(account: string, filling: Filling): Promise<void>;
    fillOlderRecord(account: string, filling: Filling): Promise<void>;
  }
}

window.fillChats = (account, filling) => fillChats(records, account, filling);
window.fillOlderRecord = (account, filling) => fillOlderRecord(records, account, filling);

/** Writes into the app's own stores: many chats, and beside them threads of so many rows by handle. */
window.fillMessenger = async (account, threads) => {
  if (Object.keys(threads).length === 0) await fillChats(records, account);
  const store = await openChatStore(records, account, Date.now);
  for (const [handle, count] of Object.entries(threads)) {
    const id = `u-${handle}`;
    store.peers.set(id, { handle: `@${handle}`, colorIndex: 2 });
    store.accepted.set(id, true);
    for (let row = 0; row < count; row += 1) {
      store.messages.append(id, { ...someRow(`${handle} ${row}`), text: `${handle} ${row}`, ts: Date.now() });
    }
  }
  // Read, they stand in the order of their last messages.
  for (const id of store.messages.ids()) store.lastRead.set(id, Date.now());
  await store.close();
};

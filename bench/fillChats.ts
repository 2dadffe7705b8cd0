import { openChatStore } from '#/messenger/chat/store/chatStore';
import type { RecordStore } from '#/messenger/core/recordStore';

export const conversationCount = 200;
export const messageCount = 10_000;

export const someRow = (id: string) => ({
  id,
  text: 'See you at eight, the usual place. Call me when you have left.',
  out: false,
  ts: Date.now(),
});

/** The chats of somebody who has used the messenger for a while. */
export async function fillChats(records: RecordStore, account = 'me') {
  const store = await openChatStore(records, account, Date.now);
  for (let id = 0; id < messageCount; id += 1) {
    store.messages.append(`u-${id % conversationCount}`, someRow(`${id}`));
  }
  for (let id = 0; id < conversationCount; id += 1) {
    store.peers.set(`u-${id}`, { handle: `@peer${id}`, colorIndex: 1 });
    store.accepted.set(`u-${id}`, true);
  }
  await store.close();
}

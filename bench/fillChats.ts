/*
 * Makes chats of a chosen size for the benchmarks. fillChats writes them through the chat store,
 * so rows, peers and groups end up in the store's own form, while fillOlderRecord goes past it and
 * saves one large record. Both spread the rows over the conversations by turns, under ids such as
 * u-0.
 */
import { openChatStore } from '#/messenger/chat/store/chatStore';
import type { RecordStore } from '#/messenger/core/recordStore';

export interface Filling {
  messages: number;
  conversations: number;
  groups?: number;
  isRead?: boolean;
}

export const usual = { messages: 10_000, conversations: 200 } satisfies Filling;

export const someRow = (id: string) => ({
  id,
  text: 'See you at eight, the usual place. Call me when you have left.',
  out: false,
  ts: Date.now(),
});

/** The chats of somebody who has used the messenger for a while. */
export async function fillChats(records: RecordStore, account = 'me', filling: Filling = usual) {
  // Without groups, the remainder in group would be NaN; but then no row is meant for one, and the
  // loop over the groups does not run.
  const { messages, conversations, groups = 0, isRead } = filling;
  const store = await openChatStore(records, account, Date.now);
  const peer = (id: number) => `u-${id % conversations}`;
  const group = (id: number) => `grp-${id % groups}`;
  for (let id = 0; id < messages; id += 1) {
    // Each eleventh row goes to a group, so id / 11 is whole there: with 3 groups, row 44 lands in
    // grp-1.
    const isForGroup = groups > 0 && id % 11 === 0;
    if (isForGroup) store.byGroup.append(group(id / 11), { ...someRow(`${id}`), sender: peer(id) });
    else store.messages.append(peer(id), someRow(`${id}`));
  }
  for (let id = 0; id < conversations; id += 1) {
    store.peers.set(peer(id), { handle: `@peer${id}`, colorIndex: 1 });
    store.accepted.set(peer(id), true);
    store.people.set(peer(id), {
      userId: peer(id),
      handle: `@peer${id}`,
      colorIndex: 1,
      firstContactAt: 1,
      lastTalkedAt: 1,
    });
  }
  for (let id = 0; id < groups; id += 1) {
    // The numbers wrap around: with 200 conversations, group 199 gets peers 199, 0 and 1.
    const members = [account, peer(id), peer(id + 1), peer(id + 2)];
    store.groups.set(group(id), { id: group(id), owner: account, members, epoch: 1, createdAt: 1 });
  }
  if (isRead) for (const id of store.messages.ids()) store.lastRead.set(id, Date.now());
  if (isRead) for (const id of store.byGroup.ids()) store.groupRead.set(id, Date.now());
  await store.close();
}

/** What an older install leaves behind: all conversations in one record, with their photos. */
export async function fillOlderRecord(records: RecordStore, account: string, { messages, conversations }: Filling) {
  const photo = { mime: 'image/jpeg', b64: 'Zm90'.repeat(20_000) };
  const whole: Record<string, object[]> = {};
  for (let id = 0; id < messages; id += 1) {
    // With 10,000 rows in 200 conversations the photo goes to 50 rows, all in u-0, because both
    // counts go by 200.
    const rows = (whole[`u-${id % conversations}`] ??= []);
    rows.push({ ...someRow(`${id}`), ...(id % 200 === 0 && { media: photo }) });
  }
  const kept = records.of(account);
  await kept.saveSecure('messages', whole);
  await kept.saveSecure('accepted', Object.fromEntries(Object.keys(whole).map((peer) => [peer, true])));
}

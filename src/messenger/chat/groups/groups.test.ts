/*
 * Plays whole group chats between the engines of Noor, Theo and Ploy, in one world that is opened
 * once and reset after each test. Noor creates the groups and the others accept. The tests then
 * block, hold back, restart or crash one side to force an unusual order of keys, texts and
 * membership changes. What should happen is awaited with `until`; what should not happen has no
 * event to wait for, so such checks often follow a fixed `wait`.
 */
import { wait } from '#/base/wait';
import { Encryptor } from '../../core/crypto/manager/encryptor';
import { createTestPhone } from '../../core/testing';
import { openWorld, type Person, until } from '../testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
let noor: Person;
let theo: Person;
let ploy: Person;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
beforeEach(async () => {
  [noor, theo, ploy] = [await world.open('noor'), await world.open('theo'), await world.open('ploy')];
});
afterEach(() => world.reset());
afterAll(() => world.close());

const texts = ({ chat }: Person, group: string) => chat.groupMessagesFor(group).map(({ text }) => text);
const arrived = (text: string, group: string, ...readers: Person[]) =>
  until(`"${text}" is there`, () => readers.every((reader) => texts(reader, group).includes(text)));
const invited = (...people: Person[]) =>
  until('the invitation is there', () => people.every(({ chat }) => chat.groupInvites().length > 0));
const membersFor = ({ chat }: Person, group: string) => chat.groupFor(group)?.members;

/** What one person sends another waits until the result is called. */
function holdBack({ auth }: Person, { userId }: Person) {
  const held: (() => boolean)[] = [];
  const { relaySend } = auth.actions;
  const slow = jest.spyOn(auth.actions, 'relaySend').mockImplementation((to, ...rest) => {
    const send = () => relaySend(to, ...rest);
    // `push` returns the new length, at least 1, so the sender is told that a held message was
    // taken. Messages to anybody else go through at once.
    return to === userId ? held.push(send) > 0 : send();
  });
  // The spy is removed before the queue is emptied, in its old order, so whatever is sent from now
  // on is no longer held.
  return () => {
    slow.mockRestore();
    for (const send of held) send();
  };
}

/**
 * Returns as soon as everybody has accepted, not when all know of it. A test that needs complete
 * lists has to wait for them itself.
 */
async function gather(...others: Person[]) {
  const group = noor.chat.createGroup(others.map(({ userId }) => userId)) ?? '';
  await invited(...others);
  for (const { chat } of others) chat.acceptGroupInvite(group);
  return group;
}

// The first attempt names only the creator and an empty id, which leaves no others. The second
// names five, one more than a group takes. The last would be valid if groups were on.
test('a group takes one to four others, and none while groups are off', () => {
  const members = ['a', 'b', 'c', 'd', 'e'];
  expect(noor.chat.createGroup([noor.userId, ''])).toBeNull();
  expect(noor.chat.createGroup(members)).toBeNull();
  noor.chat.setGroupsEnabled(false);
  expect(noor.chat.createGroup(['a'])).toBeNull();
  expect(noor.chat.groups()).toEqual([]);
});

test('everybody reads everybody, and the rows say who has what', async () => {
  const group = await gather(theo, ploy);
  noor.chat.sendGroup(group, 'hello');
  // Checked without waiting: the row has to stand there in the same tick, while the sending still
  // goes on.
  expect(noor.chat.groupMessagesFor(group)).toMatchObject([{ text: 'hello', status: 'sending', out: true }]);
  await arrived('hello', group, theo, ploy);
  theo.chat.sendGroup(group, 'hi', true);
  await arrived('hi', group, noor, ploy);
  expect(ploy.chat.groupMessagesFor(group).at(-1)).toMatchObject({ sender: theo.userId, forwarded: true, out: false });

  await until('members who never met know each other by handle', () => theo.chat.handleFor(ploy.userId) === '@ploy');

  ploy.chat.markGroupRead(group);
  const row = () => noor.chat.groupMessagesFor(group)[0];
  // Theo has only received the text, while Ploy has also opened the group: two in `deliveredTo`,
  // one in `readBy`.
  await until('both have it', () => row()?.deliveredTo?.length === 2 && row()?.readBy?.length === 1);
  expect(row()).toMatchObject({ readBy: [ploy.userId] });
  await ploy.restart();
  expect(texts(ploy, group)).toEqual(['hello', 'hi']);
  noor.chat.sendGroup(group, 'after a restart');
  await arrived('after a restart', group, ploy);
  // The read mark was set after 'hi' and has to survive the restart, so that only the last text
  // counts as unread.
  expect(ploy.chat.groupList()).toMatchObject([
    { id: group, name: 'Group', memberCount: 3, unread: 1, isOwner: false },
  ]);
});

// Ploy has the invitation but not the group, so `isReady` holds both messages, and they are kept
// as files on her phone. After the restart, accepting has to file them from there, as nothing is
// left in memory.
test('texts and photos from before the invitation was accepted wait for that, also over a restart', async () => {
  const group = noor.chat.createGroup([theo.userId, ploy.userId]) ?? '';
  await invited(theo, ploy);
  theo.chat.acceptGroupInvite(group);
  const photo = { mime: 'image/png', b64: Buffer.alloc(200_000, 7).toString('base64') };
  noor.chat.sendGroup(group, 'early');
  noor.chat.sendGroupMedia(group, photo);
  await arrived('early', group, theo);
  await until('the photo is there', () => theo.chat.groupMessagesFor(group).length === 2);
  await until('all is kept', () => ploy.phone.files.size === 4);
  await ploy.restart();
  expect(texts(ploy, group)).toEqual([]);
  ploy.chat.acceptGroupInvite(group);
  await until('all is there', () => ploy.chat.groupMessagesFor(group).length === 2);
  await until('nothing waits any more', () => ploy.phone.files.size === 1);
});

// Accepting reads the waiting texts while the phone's `get` throws. They must not be lost by that:
// after the restart, `resume` tries every group again.
test('texts that waited for the invitation are there after a restart although they could not be read before', async () => {
  const group = noor.chat.createGroup([theo.userId, ploy.userId]) ?? '';
  await invited(theo, ploy);
  for (const text of ['one', 'two']) noor.chat.sendGroup(group, text);
  await until('both wait', () => ploy.phone.files.size === 2);
  const said = jest.spyOn(console, 'error').mockImplementation(() => {});
  const read = jest.spyOn(ploy.phone.files, 'get').mockImplementation(() => {
    throw new Error('No access');
  });
  ploy.chat.acceptGroupInvite(group);
  // The logged error is the sign that the reading was tried. Without this wait, the spies could be
  // gone before it began, and the test would prove nothing.
  await until('reading has failed', () => said.mock.calls.length > 0);
  for (const spy of [read, said]) spy.mockRestore();
  expect(texts(ploy, group)).toEqual([]);
  await ploy.restart();
  await until('both are there', () => texts(ploy, group).length === 2);
});

// Checks both ends of a membership: Ploy's rows begin with 'welcome', and Theo gets no row for
// what is written once he is out.
test('whoever was removed reads nothing more, and a newcomer nothing from before', async () => {
  const group = await gather(theo);
  noor.chat.sendGroup(group, 'between us');
  await arrived('between us', group, theo);
  noor.chat.addToGroup(group, ploy.userId);
  await invited(ploy);
  ploy.chat.acceptGroupInvite(group);
  noor.chat.sendGroup(group, 'welcome');
  await arrived('welcome', group, theo, ploy);
  expect(texts(ploy, group)).toEqual(['welcome']);

  noor.chat.removeFromGroup(group, theo.userId);
  await until('everybody knows', () => !theo.chat.groupFor(group) && membersFor(ploy, group)?.length === 2);
  ploy.chat.sendGroup(group, 'without him');
  await arrived('without him', group, noor);
  // Gives a text that reached Theo by mistake the time to show up.
  await wait(200);
  // Somebody who was removed keeps the rows from his time in the group, unlike somebody who
  // leaves.
  expect(texts(theo, group)).toEqual(['between us', 'welcome']);

  // `membership.isOver` must not take this invitation for one from before his removal, or he could
  // never come back.
  noor.chat.addToGroup(group, theo.userId);
  await invited(theo);
  theo.chat.acceptGroupInvite(group);
  ploy.chat.sendGroup(group, 'back again');
  await arrived('back again', group, noor, theo);
});

test('a member who leaves is gone for all; a new owner can change the group, and an end takes it from everybody', async () => {
  const group = await gather(theo, ploy);
  await until('all have joined', () => [noor, theo, ploy].every((person) => membersFor(person, group)?.length === 3));
  noor.chat.transferOwnership(group, theo.userId);
  await until('theo owns it', () => [theo, ploy].every(({ chat }) => chat.groupFor(group)?.owner === theo.userId));
  ploy.chat.leaveGroup(group);
  // Leaving takes effect on her own phone at once, without an answer from the owner, and takes the
  // rows along.
  expect([ploy.chat.groups(), ploy.chat.groupMessagesFor(group)]).toEqual([[], []]);
  await until('ploy is gone', () => [noor, theo].every((person) => membersFor(person, group)?.length === 2));

  theo.chat.addToGroup(group, ploy.userId);
  await invited(ploy);
  // Theo owns the group now, so his leaving ends it for all. Ploy has only an invitation, and that
  // has to go as well.
  theo.chat.leaveGroup(group);
  await until('the group is over', () => noor.chat.groups().length === 0 && ploy.chat.groupInvites().length === 0);
});

test('what people may not do is refused, and nobody blocked can invite', async () => {
  const group = await gather(theo);
  // Theo is a member but not the owner, so neither call may change anything, not even his own
  // list.
  theo.chat.addToGroup(group, ploy.userId);
  theo.chat.removeFromGroup(group, noor.userId);
  expect(membersFor(theo, group)).toEqual([noor.userId, theo.userId]);
  await ploy.chat.blockPeer(noor.userId);
  noor.chat.addToGroup(group, ploy.userId);
  // His list proves that the change has gone out, so the missing invitation at Ploy's end is due
  // to her block.
  await until('theo knows', () => membersFor(theo, group)?.length === 3);
  await wait(200);
  expect(ploy.chat.groupInvites()).toEqual([]);
});

/** Theo blocks the owner of his group, who then removes Ploy: he gets neither the news nor the new key. */
async function gatherAndBlock() {
  const group = await gather(theo, ploy);
  noor.chat.sendGroup(group, 'hello');
  await arrived('hello', group, theo, ploy);
  await theo.chat.blockPeer(noor.userId);
  noor.chat.removeFromGroup(group, ploy.userId);
  noor.chat.sendGroup(group, 'not for theo');
  // Ploy has heard of her removal, so the change has left Noor's phone, while Theo's list still
  // has all three.
  await until('ploy is gone', () => !ploy.chat.groupFor(group));
  return group;
}

// The end of the block has to bring Theo both things that he missed, the removal and the new key.
// Without the key, 'and now?' would only be held in his waiting room.
test('after a block has ended, the keys and changes of a common group that it kept away come again', async () => {
  const group = await gatherAndBlock();
  await wait(200);
  expect(texts(theo, group)).toEqual(['hello']);

  await theo.chat.unblock(noor.userId);
  await until('theo knows', () => membersFor(theo, group)?.length === 2);
  noor.chat.sendGroup(group, 'and now?');
  await arrived('and now?', group, theo);
});

// Theo's messages to Noor are held, so she writes before she can know that the block is over. Her
// text is under a key that he lacks, and he can read it only after she has heard from him and sent
// the key again.
test('after a block has ended, also what was written before anybody heard of it can be read', async () => {
  const group = await gatherAndBlock();
  const letGo = holdBack(theo, noor);
  await theo.chat.unblock(noor.userId);
  noor.chat.sendGroup(group, 'are you back?');
  await until('it has left', () => noor.chat.groupMessagesFor(group).at(-1)?.status === 'sent');
  await wait(200);
  letGo();
  await arrived('are you back?', group, theo);
});

test('with a new session, a text that never arrived comes again, however much others have written since', async () => {
  const group = await gather(theo, ploy);
  ploy.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, theo);
  await theo.chat.blockPeer(noor.userId);
  noor.chat.sendGroup(group, 'help');
  await arrived('help', group, ploy);
  for (let count = 0; count < 60; count += 1) ploy.chat.sendGroup(group, `later ${count}`);
  // 'hello', 'help' and sixty later ones. 'help' now stands far from the end of Noor's rows, but
  // `resendUnconfirmed` looks for unconfirmed rows before it counts, so Ploy's texts do not push
  // it out.
  await until('noor has all of them', () => texts(noor, group).length === 62);

  const sent = jest.spyOn(noor.auth.actions, 'relaySend');
  await theo.chat.unblock(noor.userId);
  await arrived('help', group, theo);
  // His phone may be asleep.
  const { id } = noor.chat.groupMessagesFor(group).find(({ text }) => text === 'help') ?? {};
  expect(sent).toHaveBeenCalledWith(theo.userId, expect.anything(), expect.objectContaining({ id, notify: true }));
});

// Two changes pass by the blocks: Theo is removed, then Ploy becomes the owner. Both have to learn
// of them from Noor afterwards, although she no longer owns the group by then.
test('who had blocked the owner learns afterwards that she was removed, or that the group is hers', async () => {
  const group = await gather(theo, ploy);
  await theo.chat.blockPeer(noor.userId);
  await ploy.chat.blockPeer(noor.userId);
  noor.chat.removeFromGroup(group, theo.userId);
  await until('noor has removed him', () => membersFor(noor, group)?.length === 2);
  noor.chat.transferOwnership(group, ploy.userId);
  await wait(200);
  await theo.chat.unblock(noor.userId);
  await ploy.chat.unblock(noor.userId);
  await until('she owns it', () => ploy.chat.groupFor(group)?.owner === ploy.userId);
  await until('he is out', () => !theo.chat.groupFor(group));
});

// Ploy still takes herself for a member, as the news of her removal and of her new invitation is
// held back. Theo knows of both, and his key reaches her before either.
test('a key that overtakes the news of a removal and a new invitation still opens texts', async () => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);

  const letGo = holdBack(noor, ploy);
  noor.chat.removeFromGroup(group, ploy.userId);
  noor.chat.addToGroup(group, ploy.userId);
  // Noor's epoch already counts both changes, so equal epochs mean that Theo has applied the
  // second one, too.
  await until('he has heard of both', () => theo.chat.groupFor(group)?.epoch === noor.chat.groupFor(group)?.epoch);
  theo.chat.sendGroup(group, 'back again?');
  await arrived('back again?', group, noor, ploy);
  letGo();

  // The late news takes the group from Ploy, and she has to accept again. Theo's key came before
  // all that, and his next text still has to open.
  await invited(ploy);
  ploy.chat.acceptGroupInvite(group);
  theo.chat.sendGroup(group, 'welcome');
  await arrived('welcome', group, noor, ploy);
});

// Ploy hears nothing from Noor until `letGo`, so to her Noor is still the owner. When Theo removes
// her or ends the group, `refuse` holds his change, and the hand-over that follows has to let it
// take effect.
test.each([
  ['he removes her', (group: string) => theo.chat.removeFromGroup(group, ploy.userId)],
  ['he ends the group', (group: string) => theo.chat.leaveGroup(group)],
  ['she leaves', (group: string) => ploy.chat.leaveGroup(group)],
])('who has not heard yet of the new owner is out for all when %s', async (_, part) => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);
  // Two who have just met may tell each other everything again.
  await wait(1500);
  const letGo = holdBack(noor, ploy);
  noor.chat.transferOwnership(group, theo.userId);
  await until('he owns it', () => theo.chat.groupFor(group)?.owner === theo.userId);
  part(group);
  await wait(200);
  letGo();
  // Both phones have to agree. Where Theo has ended the group, his list is undefined, which passes
  // as well.
  await until('she is out', () => !ploy.chat.groupFor(group) && !membersFor(theo, group)?.includes(ploy.userId));
});

// Only the request for Ploy's devices is answered with 503, so the sending to Theo must not depend
// on hers.
test('a member whose devices cannot be read holds nobody else up, and reads the text later', async () => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);
  await world.control('rules', { path: `/messenger/messages/devices/${ploy.userId}/bundles`, status: 503 });
  noor.chat.sendGroup(group, 'help');
  await until('he has it', () => texts(theo, group).includes('help'), 5000);
  expect(texts(ploy, group)).toEqual(['hello']);
  // Nobody taps to retry after this: the text has to reach Ploy by itself.
  await world.standIn.ask('DELETE', '/control/rules');
  await arrived('help', group, ploy);
});

test('what was written just before leaving still arrives', async () => {
  const group = await gather(theo, ploy);
  ploy.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, theo);
  ploy.auth.setActive(false);
  ploy.chat.sendGroup(group, 'I have to go');
  // 'sent' is reached while she is not active, so here it means that the text is queued, not that
  // anybody has it.
  await until('it waits', () => ploy.chat.groupMessagesFor(group).at(-1)?.status === 'sent');
  // Leaving deletes her group and rows, but not what is queued. The text has to be filed before
  // the others take her off their lists, because `isReady` would only hold a text from somebody
  // who is not a member.
  ploy.chat.leaveGroup(group);
  await wait(100);
  await ploy.restart();
  await arrived('I have to go', group, noor, theo);
  await until('she is out', () => membersFor(theo, group)?.length === 2);
});

// Theo hears neither of Ploy's leaving nor of her return: he blocks Noor, and `onUpdate` heeds a
// 'leave' only on the owner's phone. He writes on as if nothing had changed, and Ploy has to be
// able to read him although she had given up the group.
test('who has left and come back reads also those who never heard of it', async () => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);
  // Two who have just met may hand over their keys again.
  await wait(1500);
  // Nothing that the owner says reaches him.
  await theo.chat.blockPeer(noor.userId);
  ploy.chat.leaveGroup(group);
  await until('she is out', () => membersFor(noor, group)?.length === 2);
  noor.chat.addToGroup(group, ploy.userId);
  await invited(ploy);
  ploy.chat.acceptGroupInvite(group);
  theo.chat.sendGroup(group, 'still here');
  await arrived('still here', group, ploy);
});

test('a member with a new phone is invited again, and reads what was written meanwhile', async () => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);
  await ploy.close();
  // The same account on an empty phone, without the groups, keys and sessions of the old one.
  const next = await world.open('ploy', {}, createTestPhone());
  // Writes again in each round, because it is by sending that Noor's side finds the new phone and
  // invites it.
  await until('she is invited', async () => {
    // Her new keys may not be published yet.
    noor.chat.sendGroup(group, 'Are you there?');
    await wait(200);
    return next.chat.groupInvites().length > 0;
  });
  // Written before she accepts, so the text waits on the new phone, and Theo's key has to get
  // there as well.
  theo.chat.sendGroup(group, 'Ploy, are you coming tonight?');
  await arrived('Ploy, are you coming tonight?', group, noor);
  next.chat.acceptGroupInvite(group);
  await arrived('Ploy, are you coming tonight?', group, next);
});

test('a text that is tried again stands last for everybody, under its old id', async () => {
  const group = await gather(theo);
  noor.chat.sendGroup(group, 'hello');
  await arrived('hello', group, theo);
  // Encrypting for the devices fails, so the text gets as far as a row with its own id and
  // ciphertext, but reaches nobody.
  const failing = jest.spyOn(Encryptor.prototype, 'encryptToDevices').mockRejectedValue(new Error('no answer'));
  noor.chat.sendGroup(group, 'help');
  const last = () => noor.chat.groupMessagesFor(group).at(-1);
  await until('it has failed', () => last()?.status === 'failed');
  failing.mockRestore();
  const id = last()?.id ?? '';
  theo.chat.sendGroup(group, 'meanwhile');
  await arrived('meanwhile', group, noor);
  noor.chat.retryGroupMessage(group, id);
  await arrived('help', group, theo);
  // Noor's row is removed and appended again by `retryGroupMessage`, while on Theo's phone the
  // text simply arrives last. So both show the same order.
  for (const person of [noor, theo]) expect(texts(person, group)).toEqual(['hello', 'meanwhile', 'help']);
  // The id contains the key id and the number of the message. That it is unchanged shows that the
  // old ciphertext was sent again, as a new one would have its own number.
  expect([last()?.id, theo.chat.groupMessagesFor(group).at(-1)?.id]).toEqual([id, id]);
});

// Stalls the second or the third write to the keys and rows, so that the app ends at exactly that
// step.
test.each([
  ['key', 2],
  ['row', 3],
])('a text arrives once, and has its number alone, if the app ends while its %s is being stored', async (_, held) => {
  const group = await gather(theo);
  noor.chat.sendGroup(group, 'hello');
  await until('he has it', () => noor.chat.groupMessagesFor(group)[0]?.deliveredTo?.length === 1);
  // Earlier writes have to be finished, or they would be counted in `writes` and the wrong one
  // would stall.
  await noor.engine.stored();
  let goOn = () => {};
  const released = new Promise<void>((resolve) => (goOn = resolve));
  let writes = 0;
  const write = jest.spyOn(noor.phone, 'beforeWriting').mockImplementation(async (name) => {
    // The row as it is shown at once, then the key, then the row with its number.
    if (/:(groupKeys|byGroup)\b/.test(name) && ++writes === held) await released;
  });
  noor.chat.sendGroup(group, 'help');
  expect(texts(noor, group)).toEqual(['hello', 'help']);
  await until('it is being stored', () => writes >= held);
  await wait(100);
  // The crash begins while the write still hangs. Only then is the write let go, so that the
  // ending can finish.
  const ended = noor.crash();
  write.mockRestore();
  goOn();
  await ended;

  const { id = '', status } = noor.chat.groupMessagesFor(group).at(-1) ?? {};
  // The text is kept in both cases, but it reads 'failed' and waits for a tap.
  expect([texts(noor, group), status]).toEqual([['hello', 'help'], 'failed']);
  // This text must not get the number of the interrupted one. Both would have the same id, and
  // Theo's `onText` would take the second for a repetition and drop it.
  noor.chat.sendGroup(group, 'where are you?');
  await arrived('where are you?', group, theo);
  noor.chat.retryGroupMessage(group, id);
  await arrived('help', group, theo);
  expect(texts(theo, group)).toEqual(['hello', 'where are you?', 'help']);
});

test('a text that was queued for one member alone when the app ended still reaches all who are in the group', async () => {
  const marisol = await world.open('marisol');
  const group = await gather(marisol, ploy, theo);
  noor.chat.sendGroup(group, 'hello');
  await arrived('hello', group, marisol, ploy, theo);
  // Nothing leaves the phone from here on, so 'help' can only be queued.
  jest.spyOn(noor.auth.actions, 'relaySend').mockReturnValue(false);
  let queued = 0;
  const write = jest.spyOn(noor.phone, 'beforeWriting').mockImplementation(async (name) => {
    // The first write to the queue goes through and the later ones never end, so after the crash
    // the text is queued for one member alone.
    if (name.includes(':relay.unconfirmed.') && ++queued > 1) await new Promise(() => {});
  });
  noor.chat.sendGroup(group, 'help');
  await until('it is being queued', () => queued === 3);
  // Keeps Marisol from confirming the text before Theo has been removed.
  marisol.auth.setActive(false);
  const ended = noor.crash();
  write.mockRestore();
  await ended;

  const { id, status } = noor.chat.groupMessagesFor(group).at(-1) ?? {};
  expect(status).toBe('failed');
  const sent = jest.spyOn(noor.auth.actions, 'relaySend');
  noor.chat.removeFromGroup(group, theo.userId);
  marisol.auth.setActive(true);
  // Her receipt proves that a text marked 'failed' did go out. `onReceipt` turns it to 'sent' and
  // sends it to the others who have not confirmed it.
  await arrived('help', group, marisol, ploy);
  // Theo was a recipient when the text was written, but `onReceipt` goes by the members of now, so
  // he must not get it.
  expect(sent).not.toHaveBeenCalledWith(theo.userId, expect.anything(), expect.objectContaining({ id }));
});

test('what has reached nobody because the back end gives out no keys reads failed, and goes by a tap', async () => {
  await world.control('rules', { path: `/messenger/messages/devices/${theo.userId}/${theo.userId}*`, status: 503 });
  const group = noor.chat.createGroup([theo.userId]) ?? '';
  await wait(700);
  noor.chat.sendGroup(group, 'hello, group');
  noor.chat.send(theo.userId, 'hello');
  // A text to the group and one to Theo alone, which have to fare alike.
  const written = () => [...noor.chat.groupMessagesFor(group), ...noor.chat.messagesFor(theo.userId)];
  await until('both have failed', () => written().every(({ status }) => status === 'failed'));
  await noor.restart();
  // The restart must neither send them by itself nor leave them at 'sending'.
  expect(written().map(({ status }) => status)).toEqual(['failed', 'failed']);

  await world.standIn.ask('DELETE', '/control/rules');
  await invited(theo);
  theo.chat.acceptGroupInvite(group);
  for (const { id } of noor.chat.groupMessagesFor(group)) noor.chat.retryGroupMessage(group, id);
  for (const { id } of noor.chat.messagesFor(theo.userId)) noor.chat.retry(theo.userId, id);
  await arrived('hello, group', group, theo);
  await until('"hello" is there', () => theo.chat.messagesFor(noor.userId).length > 0);
});

// The setting concerns invitations. `onKey` looks at it only for a group that is not known, so
// Ploy still takes keys for the one she is in, and the new group at the end is refused.
test('whoever takes no invitations still gets the new keys of her groups', async () => {
  const group = await gather(theo, ploy);
  theo.chat.sendGroup(group, 'hello');
  await arrived('hello', group, noor, ploy);
  ploy.chat.setGroupsEnabled(false);
  theo.chat.leaveGroup(group);
  await until('he is out', () => membersFor(ploy, group)?.length === 2);
  noor.chat.sendGroup(group, 'under a new key');
  await arrived('under a new key', group, ploy);
  noor.chat.createGroup([ploy.userId]);
  await wait(300);
  expect(ploy.chat.groupInvites()).toEqual([]);
});

// Ploy has neither joined nor groups switched on, so `onKey` drops Theo's key. His text is held
// all the same, as `onText` does not look at the setting.
test('a key that was refused before somebody joined is asked for when texts have waited for it', async () => {
  const group = noor.chat.createGroup([theo.userId, ploy.userId]) ?? '';
  await invited(theo, ploy);
  ploy.chat.setGroupsEnabled(false);
  theo.chat.acceptGroupInvite(group);
  theo.chat.sendGroup(group, 'early');
  await arrived('early', group, noor);
  await until('it waits', () => ploy.phone.files.size === 1);
  ploy.chat.acceptGroupInvite(group);
  await wait(300);
  // Accepting alone does not help: the text is tried again, but there is no key for it.
  expect(texts(ploy, group)).toEqual([]);
  const realNow = Date.now;
  // Two minutes ahead, past the one minute of `KEY_LIMIT_MS`. The next run of `askForKeys` finds
  // the text old enough and asks Theo for his key.
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => realNow() + 120_000);
  await arrived('early', group, ploy);
  clock.mockRestore();
});

import { createListedInstall, createTestBackEnd, createTestInstall } from '../../testing';
import { verifyDeviceCert } from '../certificates';
import { LINK_WINDOW_MS, linkCode } from '../linkCode';

async function ask() {
  const backEnd = createTestBackEnd();
  const phone = await createListedInstall(backEnd, 'ann');
  const tablet = createTestInstall(backEnd, 'ann', { clock: phone.clock });
  await tablet.manager.ensureInit();
  const { identityKey } = tablet.manager.engine.packBundle();
  const request = {
    user: 'ann',
    deviceId: tablet.id,
    platform: 'android',
    label: 'Tablet',
    identityKey,
    status: 'pending',
  };
  backEnd.linksOf('ann').push(request);
  return { backEnd, phone, tablet };
}

test('a device is let in when it shows the code that this one works out', async () => {
  const { backEnd, phone, tablet } = await ask();
  const approved = jest.spyOn(backEnd.rest, 'approveLinkReq');
  const shown = await tablet.manager.myLinkCode();
  const key = await tablet.manager.myIdSignPub();
  expect(await phone.manager.pendingLinks()).toEqual([
    { deviceId: tablet.id, platform: 'android', label: 'Tablet', key, code: shown },
  ]);
  phone.clock.time += LINK_WINDOW_MS;
  expect(await phone.manager.approveLink(tablet.id, shown ?? '', key)).toBe(true);
  const cert = approved.mock.calls[0]?.[2] ?? '';
  expect(verifyDeviceCert(await phone.manager.myIdSignPub(), await tablet.manager.myIdSignPub(), cert)).toBe(true);
});

test('a wrong or old code, another key, or a request that is gone, lets nobody in', async () => {
  const { backEnd, phone, tablet } = await ask();
  const approved = jest.spyOn(backEnd.rest, 'approveLinkReq');
  const keys = [await phone.manager.myIdSignPub(), await tablet.manager.myIdSignPub()] as const;
  const old = linkCode(...keys, phone.clock.time - 2 * LINK_WINDOW_MS);
  expect(await phone.manager.approveLink(tablet.id, old, keys[1])).toBe(false);
  expect(await phone.manager.approveLink('ann.other', linkCode(...keys, phone.clock.time), keys[1])).toBe(false);
  // The back end has put another key in the place of the one whose code was compared.
  expect(await phone.manager.approveLink(tablet.id, linkCode(...keys, phone.clock.time), 'another key')).toBe(false);
  await phone.manager.rejectLink(tablet.id);
  expect(await phone.manager.pendingLinks()).toEqual([]);
  expect(await tablet.manager.linkStatus()).toBe('rejected');
  expect(approved).not.toHaveBeenCalled();
});

test('the list of devices knows this one and the first one', async () => {
  const backEnd = createTestBackEnd();
  const phone = await createListedInstall(backEnd, 'ann');
  const tablet = await createListedInstall(backEnd, 'ann', { anchor: phone });
  const flags = async () =>
    (await phone.manager.linkedDevices()).map(({ deviceId, isAnchor, isThisDevice }) => [
      deviceId,
      isAnchor,
      isThisDevice,
    ]);
  expect(await flags()).toEqual([
    [phone.id, true, true],
    [tablet.id, false, false],
  ]);
  await phone.manager.removeLinkedDevice(tablet.id);
  expect(await flags()).toHaveLength(1);
});

test('both sides of a conversation see the same safety number', async () => {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  expect(await ann.manager.safetyNumber('bob')).toEqual({ kind: 'nosession' });
  const [frame] = await ann.manager.encryptToAll('bob', 'hello');
  await bob.receive(frame ?? { ciphertext: '' }, ann);
  const seen = await ann.manager.safetyNumber('bob');
  expect(seen).toEqual({
    kind: 'ok',
    fp: expect.stringMatching(/^[0-9a-f]{64}$/),
    peerKey: await bob.manager.myIdSignPub(),
  });
  expect(await bob.manager.safetyNumber('ann')).toMatchObject({ fp: 'fp' in seen && seen.fp });
  backEnd.failing.set('listDeviceBundles', 9).set('fetchKeys', 9);
  expect(await ann.manager.safetyNumber('bob')).toEqual({ kind: 'unreachable' });
});

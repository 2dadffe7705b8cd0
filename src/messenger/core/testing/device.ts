import { askToBeLinked } from '../../../../standin/messenger/device/linkedDevice.ts';
import { type Meeting, shownAs, type TestPerson } from './people';

/** Another device of a person's account: it asks to be linked, and the phone approves the code that it shows. */
export async function linkDevice(meeting: Meeting, owner: TestPerson) {
  const { auth, manager, userId } = owner;
  const device = await askToBeLinked({ url: meeting.url, session: auth.get().session?.session ?? '', userId });
  const { code = '' } = await device.screen();
  const request = (await manager.pendingLinks()).find(({ deviceId }) => deviceId === device.deviceId);
  if (!(await manager.approveLink(device.deviceId, code, request?.key ?? ''))) throw new Error('The code was refused');
  await device.answered;
  return {
    userId,
    get shown() {
      return device.texts.map(({ from, to, text }) => shownAs(from, to, text));
    },
    write: device.write,
    close: device.close,
  };
}

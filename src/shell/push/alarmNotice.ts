import { inBackground } from '#/base/inBackground';
import { deafSecond, order } from '#/navigation';
import { push } from '#/platform/push';

/**
 * The notification of a colleague's alarm that has arrived while the app was in front: the phone may lie on a table. It goes
 * when the alarm's page is touched or left. A gate that takes the page away does not leave it.
 */
export const alarmNotice = {
  hide({ name, params }: { name: string; params?: object }): void {
    if (name === 'AlarmAlert' && params && 'alarmId' in params) inBackground(push.hide(String(params.alarmId)));
  },
  /** A finger has come down somewhere. */
  touch(): void {
    const page = order.page();
    if (page && !deafSecond.get()) alarmNotice.hide(page);
  },
};

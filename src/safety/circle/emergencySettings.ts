import { ignoreFailure } from '#/base/inBackground';
import type { Translate } from '#/i18n';
import { openAppSettings, openSystemSettings } from '#/platform/links';
import { emergencySettings } from '#/platform/native/emergencySettings';
import { showSecureAlert } from '#/ui/modal';

/** How to find the SOS settings on the phones of one maker. */
export function stepsFor(manufacturer: string | null | undefined, t: Translate): string {
  const maker = (manufacturer ?? '').toLowerCase();
  if (maker.includes('samsung')) return t('yourThree.sos_steps_samsung');
  if (maker.includes('google') || maker.includes('pixel')) return t('yourThree.sos_steps_pixel');
  return t('yourThree.sos_steps_generic');
}

/** Leads to the phone's own SOS settings: straight there, or to all settings with the steps from there. */
export async function openEmergencySettings(t: Translate): Promise<void> {
  const answer = await askPhone();
  if (answer?.opened) return;
  await openSystemSettings().catch(openAppSettings).catch(ignoreFailure);
  showSecureAlert(t('yourThree.sos_steps_title'), stepsFor(answer?.manufacturer, t));
}

async function askPhone() {
  try {
    return await emergencySettings.open?.();
  } catch {
    return undefined;
  }
}

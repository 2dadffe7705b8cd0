import { getAndroidId } from 'expo-application';
import { manufacturer, modelName } from 'expo-device';
import { setBackgroundColorAsync } from 'expo-system-ui';
import { inBackground } from '#/base/inBackground';
import type { AppBackground } from '../appBackground';
import type { DeviceInfoNative } from '../deviceInfo';
import type { EmergencySettings } from '../emergencySettings';

export const deviceInfo: DeviceInfoNative = {
  /** Each app on a phone gets another one; it stays until the phone is reset. */
  get deviceId() {
    return getAndroidId();
  },
  get label() {
    return [manufacturer, modelName].filter(Boolean).join(' ');
  },
  platform: 'android',
};

/** No library opens that page. The app then opens the settings and shows the steps for this maker's phones. */
export const emergencySettings: EmergencySettings = {
  open: async () => ({ opened: false, manufacturer: manufacturer ?? undefined }),
};

export const appBackground: Partial<AppBackground> = {
  setColor: (color) => inBackground(setBackgroundColorAsync(color)),
};

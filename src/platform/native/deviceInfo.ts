import { nativeModule } from './module';

export interface DeviceInfoNative {
  deviceId: string;
  label: string;
  platform: string;
}

export const deviceInfo = nativeModule<DeviceInfoNative>('DeviceInfoNative');

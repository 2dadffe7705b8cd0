import { nativeModule } from './module';

export interface EmergencySettings {
  /** Opens the page on which the phone's maker lets people set up its own SOS. */
  open(): Promise<{ opened: boolean; manufacturer?: string }>;
}

export const emergencySettings = nativeModule<EmergencySettings>('EmergencySettings');

import type { AccessibleApp } from '#/api/launcher';
import { createStore } from '#/base/store';

export const appState = ({ state, is_live }: AccessibleApp): string => state ?? (is_live ? 'live' : 'coming_soon');

/** In maintenance, and this user may not open it meanwhile. */
export const isClosedForMaintenance = (app: AccessibleApp): boolean =>
  appState(app) === 'maintenance' && app.owner_bypass !== true;

export interface MaintenanceNotice {
  appLabel: string;
  message?: string;
  /** ISO 8601. */
  until?: string;
}

const notice = createStore<MaintenanceNotice | null>(null);

/** The one maintenance card of the app: a new notice takes the place of the last. */
export const maintenanceCard = {
  get: notice.get,
  subscribe: notice.subscribe,
  close: () => notice.set(null),
};

export const showMaintenance = (next: MaintenanceNotice): void => notice.set(next);

export const maintenanceOf = (app: AccessibleApp): MaintenanceNotice => ({
  appLabel: app.label,
  message: app.maintenance_message,
  until: app.maintenance_until,
});

/** When the sub-app is expected back, in the phone's own way of writing that; null when that is not known. */
export function backBy({ until }: MaintenanceNotice, now = Date.now()): string | null {
  const moment = new Date(until ?? '');
  if (!(moment.getTime() > now)) return null;
  return moment.toLocaleString(undefined, { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' });
}

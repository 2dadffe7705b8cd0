import type { AccessibleApp } from '#/api/launcher';

export interface MaintenanceNotice {
  appLabel: string;
  message?: string;
  /** ISO 8601. */
  until?: string;
}

let notice: MaintenanceNotice | null = null;
const listeners = new Set<() => void>();

function setNotice(next: MaintenanceNotice | null) {
  notice = next;
  for (const listener of listeners) listener();
}

/** The one maintenance card of the app: a new notice takes the place of the last. */
export const maintenanceCard = {
  get: () => notice,
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  close: () => setNotice(null),
};

export const showMaintenance = (next: MaintenanceNotice): void => setNotice(next);

export const maintenanceOf = (app: AccessibleApp): MaintenanceNotice => ({
  appLabel: app.label,
  message: app.maintenance_message,
  until: app.maintenance_until,
});

/** When the sub-app is expected back, in the phone's own way of writing that; null when nobody knows. */
export function backBy({ until }: MaintenanceNotice, now = Date.now()): string | null {
  const moment = new Date(until ?? '');
  if (!(moment.getTime() > now)) return null;
  return moment.toLocaleString(undefined, { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' });
}

import { apiRequest } from './client';
import { unreadable } from './http';
import type { Change } from './outcome';

export interface FeedItem {
  id: string;
  title?: string;
  body?: string;
  channel: 'safety' | 'direct_contact' | 'money' | 'account' | 'offers';
  unread: boolean;
  /** Milliseconds since 1970. */
  createdAt: number;
  /** The push event that the item stands for. */
  eventType: string;
  /** Why no push was sent; missing when one was. */
  filteredReason?: 'quiet_hours' | 'pref_off' | 'batched' | 'feed_only';
}

export interface NotificationPreferences {
  safety: boolean;
  direct_contact: boolean;
  money: boolean;
  account: boolean;
  offers: boolean;
  quiet_hours_enabled: boolean;
  /** Whole hours, "22:00". */
  quiet_start: string;
  quiet_end: string;
}

export async function getFeed(token: string): Promise<{ items: FeedItem[] }> {
  const feed = await apiRequest<{ items: FeedItem[] } | null>('/notifications/feed', { token });
  if (!Array.isArray(feed?.items)) throw unreadable();
  return feed;
}

export const getBadge = async (token: string) =>
  (await apiRequest<{ badge: number }>('/notifications/badge', { token })).badge;

async function preferencesOf(call: Promise<{ preferences: NotificationPreferences } | null>) {
  const preferences = (await call)?.preferences;
  if (!preferences) throw unreadable();
  return preferences;
}

export const getPreferences = (token: string) => preferencesOf(apiRequest('/notifications/preferences', { token }));

export const updatePreferences = (
  token: string,
  changes: Partial<NotificationPreferences>,
): Change<NotificationPreferences> => ({
  send: () => preferencesOf(apiRequest('/notifications/preferences', { method: 'PUT', token, body: changes })),
  async find() {
    const now = await getPreferences(token);
    return JSON.stringify({ ...now, ...changes }) === JSON.stringify(now) && now;
  },
});

export const markAllRead = (token: string) => apiRequest('/notifications/feed/read-all', { method: 'POST', token });

export const clearAll = (token: string) => apiRequest('/notifications/feed/clear-all', { method: 'POST', token });

export const dismissItem = (token: string, id: string) =>
  apiRequest(`/notifications/feed/${encodeURIComponent(id)}`, { method: 'DELETE', token });

/** The push token, not the device of `devices.ts`. */
export const registerDevice = (token: string, pushToken: string, appVersion: string) =>
  apiRequest('/notifications/devices', {
    method: 'POST',
    token,
    body: { token: pushToken, platform: 'android', appVersion },
  });

export const unregisterDevice = (token: string, pushToken: string) =>
  apiRequest('/notifications/devices/unregister', { method: 'POST', token, body: { token: pushToken } });

export const reportPresence = (token: string, deviceId: string, screenKey: string, foreground: boolean) =>
  apiRequest('/notifications/presence', { method: 'POST', token, body: { deviceId, screenKey, foreground } });

export const setMutedThreads = (token: string, threadIds: string[]) =>
  apiRequest('/users/me/muted-threads', { method: 'PUT', token, body: { threadIds } });

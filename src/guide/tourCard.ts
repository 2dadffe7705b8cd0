import { apiRequest } from '#/api/client';

/** Whether the launcher invites this user to the tour; the back end remembers who has seen it. */
export const getTourCard = (token: string) => apiRequest<{ show?: boolean }>('/guide/tour-card', { token });

export const dismissTourCard = (token: string) => apiRequest('/guide/tour-card/dismiss', { method: 'POST', token });

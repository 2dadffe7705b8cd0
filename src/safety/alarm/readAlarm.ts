import { isRefusal } from '#/api/http';
import { type Alarm, getAlarm, getCurrentAlarm } from './client';

/** An alarm, or null when the back end itself says that there is none for the user. */
export const readAlarm = (token: string, id?: string): Promise<Alarm | null> =>
  (id ? getAlarm(token, id) : getCurrentAlarm(token)).catch((error) => {
    if (isRefusal(error, 403, 404)) return null;
    throw error;
  });

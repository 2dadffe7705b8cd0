import { ApiError } from '#/api/http';
import { type Alarm, getAlarm, getCurrentAlarm } from './client';

/** Only these say that there is no such alarm for the user. Any other failure says nothing about it. */
const GONE = [403, 404];

/** An alarm, or null when the back end says that there is none. */
export const readAlarm = (token: string, id: string): Promise<Alarm | null> =>
  (id ? getAlarm(token, id) : getCurrentAlarm(token)).catch((error) => {
    if (error instanceof ApiError && GONE.includes(error.status)) return null;
    throw error;
  });

import type { Translate } from '#/i18n';
import type { Destination } from '#/navigation';
import type { CheckinSession, IncomingAlarm } from '../checkin/client';
import type { SafetyCardState } from './safetyLine';

const MINUTE_MS = 60_000;

/** The one line of the strip. */
export function lineOf(shown: SafetyCardState, t: Translate): string {
  switch (shown.kind) {
    case 'ownAlarm':
      if (shown.alarmState === 'timed_out') return t('safety.own_alarm_timed_out');
      return t(shown.reachedNobody ? 'safety.own_alarm_reached_nobody' : 'safety.own_alarm_open');
    case 'alarm':
      return `${pleaOf(shown.alarm, t)} · ${ageOf(shown.alarm, t)}`;
    case 'running': {
      const minutes = t('safety.mins_short', { mins: progressOf(shown.session).minutesLeft });
      return shown.names.length > 0 ? `${minutes} · ${shown.names.join(', ')}` : minutes;
    }
    case 'error':
      return t('safety.error_title');
    case 'idle':
      return t('safety.checkin_title');
  }
}

/** What has to be heard of an alarm. Its age is no news. */
export function alarmOf(shown: SafetyCardState, t: Translate): string | false {
  if (shown.kind === 'alarm') return pleaOf(shown.alarm, t);
  return shown.kind === 'ownAlarm' && lineOf(shown, t);
}

function pleaOf({ ownerName }: IncomingAlarm, t: Translate) {
  const name = ownerName?.trim();
  return name ? t('safety.alarm_title_named', { name }) : t('safety.alarm_title');
}

function ageOf({ raisedAt, serverNow }: IncomingAlarm, t: Translate) {
  const minutes = Math.round((Date.parse(serverNow ?? '') - Date.parse(raisedAt ?? '')) / MINUTE_MS) || 0;
  if (minutes < 1) return t('safety.ago_now');
  return minutes < 60 ? t('safety.ago_min', { mins: minutes }) : t('safety.ago_hr', { hrs: Math.round(minutes / 60) });
}

/** How far a check-in has come, by the back end's clock at the time of its record. */
export function progressOf({ started_at, due_at, now }: CheckinSession) {
  const due = Date.parse(due_at);
  const left = due - Date.parse(now);
  const share = left / Math.max(1, due - Date.parse(started_at));
  return { minutesLeft: Math.max(0, Math.round(left / MINUTE_MS)), elapsed: 1 - Math.min(1, Math.max(0, share)) };
}

/** Where a tap on the strip leads; nowhere from an error, which a tap tries to mend. */
export function targetOf(shown: SafetyCardState): Destination | null {
  switch (shown.kind) {
    case 'ownAlarm':
      return { route: 'AlarmTruth', ...(shown.alarmId && { params: { alarmId: shown.alarmId } }) };
    case 'alarm': {
      const { id, ownerName } = shown.alarm;
      return { route: 'AlarmAlert', params: { alarmId: id, ...(ownerName !== null && { ownerName }) } };
    }
    case 'running':
      return { route: 'CheckinArmed' };
    case 'idle':
      return { route: 'CheckinLog' };
    case 'error':
      return null;
  }
}

import type { Translate } from '#/i18n';
import type { Destination } from '#/navigation';
import { progressOf, type SafetyCardState } from './readSafety';

/** The one line of the strip. */
export function lineOf(shown: SafetyCardState, t: Translate): string {
  switch (shown.kind) {
    case 'ownAlarm':
      if (shown.alarmState === 'timed_out') return t('safety.own_alarm_timed_out');
      return t(shown.reachedNobody ? 'safety.own_alarm_reached_nobody' : 'safety.own_alarm_open');
    case 'alarm': {
      const name = shown.ownerName?.trim();
      const title = name ? t('safety.alarm_title_named', { name }) : t('safety.alarm_title');
      return `${title} · ${ageOf(Math.round((Date.now() - shown.raisedAt) / 60_000), t)}`;
    }
    case 'running': {
      const minutes = t('safety.mins_short', { mins: progressOf(shown.session).minutesLeft });
      return shown.names.length > 0 ? `${minutes} · ${shown.names.join(', ')}` : minutes;
    }
    case 'error':
      return t('safety.error_title');
    case 'idle':
      return t('safety.checkin_title');
    case 'unknown':
      return '';
  }
}

function ageOf(minutes: number, t: Translate) {
  if (minutes < 1) return t('safety.ago_now');
  return minutes < 60 ? t('safety.ago_min', { mins: minutes }) : t('safety.ago_hr', { hrs: Math.round(minutes / 60) });
}

/** Where a tap on the strip leads; nowhere from an error, which a tap tries to mend. */
export function targetOf(shown: SafetyCardState): Destination | null {
  switch (shown.kind) {
    case 'ownAlarm':
      return { route: 'AlarmTruth', ...(shown.alarmId && { params: { alarmId: shown.alarmId } }) };
    case 'alarm':
      return {
        route: 'AlarmAlert',
        params: { alarmId: shown.alarmId, ...(shown.ownerName !== null && { ownerName: shown.ownerName }) },
      };
    case 'running':
      return { route: 'CheckinArmed' };
    case 'idle':
      return { route: 'CheckinLog' };
    case 'error':
    case 'unknown':
      return null;
  }
}

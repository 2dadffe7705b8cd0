import { useSyncExternalStore } from 'react';
import { Text } from 'react-native';
import { themedStyles } from '../../ui/ThemeProvider';
import { fmtDate, fmtDayMonth, fmtWeekday, useLang, useT } from '../../ui/text';
import { isSameDay } from '../threadRows';

const MINUTE = 60 * 1000;
const DAY = 24 * 60 * MINUTE;

/** Above the first messages of a day. */
export function DayLabel({ ts }: { ts: number }) {
  const styles = useStyles();
  const t = useT();
  const lang = useLang();
  const today = useSyncExternalStore(everyMinute, startOfToday);
  const name = () => {
    if (isSameDay(ts, today)) return t('messages.conversation.today');
    if (ts < today && ts >= today - 6 * DAY) return fmtWeekday(ts, lang);
    return new Date(ts).getFullYear() === new Date(today).getFullYear() ? fmtDayMonth(ts, lang) : fmtDate(ts, lang);
  };
  return <Text style={styles.day}>{name()}</Text>;
}

const startOfToday = () => new Date().setHours(0, 0, 0, 0);

function everyMinute(listener: () => void) {
  const timer = setInterval(listener, MINUTE);
  return () => clearInterval(timer);
}

const useStyles = themedStyles((theme) => ({
  day: { paddingVertical: 8, fontSize: 12, lineHeight: 17, textAlign: 'center', color: theme.textSecondary },
}));

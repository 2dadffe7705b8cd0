import { Text } from 'react-native';
import { typography } from '#/ui/theme';
import { themedStyles } from '../../ui/ThemeProvider';
import { fmtDate, fmtDayMonth, fmtWeekday, useLang, useT } from '../../ui/text';
import { useToday } from '../../ui/useToday';
import { isSameDay } from '../threadRows';

const DAY_MS = 24 * 60 * 60 * 1000;

/** Above the first messages of a day. */
export function DayLabel({ ts }: { ts: number }) {
  const styles = useStyles();
  const t = useT();
  const lang = useLang();
  const today = useToday();
  const name = () => {
    if (isSameDay(ts, today)) return t('messages.conversation.today');
    if (ts < today && ts >= today - 6 * DAY_MS) return fmtWeekday(ts, lang);
    return new Date(ts).getFullYear() === new Date(today).getFullYear() ? fmtDayMonth(ts, lang) : fmtDate(ts, lang);
  };
  return <Text style={styles.day}>{name()}</Text>;
}

const useStyles = themedStyles((theme) => ({
  day: { paddingVertical: 8, ...typography.caption, lineHeight: 17, textAlign: 'center', color: theme.textSecondary },
}));

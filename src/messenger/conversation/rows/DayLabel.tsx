import { Text } from 'react-native';
import { daysBetween } from '#/base/days';
import { typography } from '#/ui/theme';
import { themedStyles } from '../../ui/ThemeProvider';
import { fmtDate, fmtDayMonth, fmtWeekday, useLang, useT } from '../../ui/text';
import { useToday } from '../../ui/useToday';

/** Above the first messages of a day. */
export function DayLabel({ ts }: { ts: number }) {
  const styles = useStyles();
  const t = useT();
  const lang = useLang();
  const today = useToday();
  const name = () => {
    const days = daysBetween(ts, today);
    if (days === 0) return t('messages.conversation.today');
    if (days > 0 && days < 7) return fmtWeekday(ts, lang);
    return new Date(ts).getFullYear() === new Date(today).getFullYear() ? fmtDayMonth(ts, lang) : fmtDate(ts, lang);
  };
  return <Text style={styles.day}>{name()}</Text>;
}

const useStyles = themedStyles((theme) => ({
  day: { paddingVertical: 8, ...typography.caption, lineHeight: 17, textAlign: 'center', color: theme.textSecondary },
}));

import { ActivityIndicator, FlatList, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { RetryBox } from '#/ui/parts/RetryBox';
import { Toggle } from '#/ui/parts/Toggle';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';
import { type ContactCheckRow, contactTimeKey } from '../lookup';
import { CaveoPage } from '../parts/CaveoPage';
import { NumberRow } from '../parts/NumberRow';
import { setCheckOn } from './checkSwitch';
import { useTextsCalls } from './useTextsCalls';

/** The numbers that texted or called in the last 30 days, flagged ones first. */
export function TextsCallsScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { goBack } = useStack();
  const t = useT();
  const { rows, hasFailed, checkedAt, tryAgain, isRefreshing, refresh } = useTextsCalls();
  const flagged = rows?.filter(({ verdict }) => verdict.flagged).length ?? 0;

  async function turnOff() {
    await setCheckOn(false);
    goBack();
  }

  return (
    <CaveoPage title={t('caveoCheck.a4_title')} onBack={goBack}>
      <FlatList
        data={rows}
        keyExtractor={({ e164 }) => e164}
        renderItem={({ item }) => <ContactRow row={item} />}
        refreshing={isRefreshing}
        onRefresh={refresh}
        contentContainerStyle={styles.list}
        windowSize={7}
        ListHeaderComponent={
          <View style={styles.head}>
            <View style={styles.switchRow}>
              <View style={styles.words}>
                <Text style={styles.title}>{t('caveoCheck.card_title')}</Text>
                {checkedAt !== undefined && <CheckedAt time={checkedAt} />}
              </View>
              <Toggle label={t('caveoCheck.card_title')} value onChange={turnOff} />
            </View>
            <RetryBox message={hasFailed ? t('caveoCheck.error') : null} onRetry={tryAgain} />
            {!rows && !hasFailed && <ActivityIndicator color={theme.accent} style={styles.spinner} />}
            {rows && flagged > 0 && (
              <Text style={styles.count}>{t('caveoCheck.a4_count', { count: flagged, total: rows.length })}</Text>
            )}
          </View>
        }
        ListEmptyComponent={rows && <Text style={styles.empty}>{t('caveoCheck.a4_empty')}</Text>}
      />
    </CaveoPage>
  );
}

function ContactRow({ row }: { row: ContactCheckRow }) {
  const t = useT();
  const { key, count } = contactTimeKey(row.at ?? 0);
  const kind = t(row.kind === 'call' ? 'caveoCheck.call' : 'caveoCheck.text');
  return <NumberRow row={row} note={`${kind} · ${t(key, { count })}`} />;
}

function CheckedAt({ time }: { time: number }) {
  const styles = useStyles();
  const t = useT();
  const { key, count } = contactTimeKey(time);
  const checked = t('caveoCheck.checked', { when: t(key, { count }) });
  return <Text style={styles.note}>{`${t('caveoCheck.last_30_days')} · ${checked}`}</Text>;
}

const useStyles = themedStyles((theme) => ({
  list: { padding: spacing.lg },
  head: { gap: spacing.md, paddingBottom: spacing.sm },
  switchRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 68,
    paddingHorizontal: spacing.md,
    paddingVertical: 12,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  words: { flex: 1, gap: 2 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: theme.textPrimary },
  note: { fontSize: 13, lineHeight: 19, color: theme.textSecondary },
  count: { fontSize: 16, lineHeight: 23, fontWeight: '700', color: theme.dangerText },
  spinner: { marginVertical: spacing.xl },
  empty: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

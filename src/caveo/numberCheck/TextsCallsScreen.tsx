import { FlatList, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RetryBox } from '#/ui/parts/RetryBox';
import { Toggle } from '#/ui/parts/Toggle';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import { type ContactCheckRow, contactTimeKey } from '../lookup';
import { CaveoPage } from '../parts/CaveoPage';
import { NumberRow } from '../parts/NumberRow';
import { setCheckOn } from './checkSwitch';
import { useTextsCalls } from './useTextsCalls';

/** The numbers that texted or called in the last 30 days, flagged ones first. */
export function TextsCallsScreen() {
  const styles = useStyles();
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
            {rows && <RetryBox message={hasFailed ? t('caveoCheck.error') : null} onRetry={tryAgain} />}
            {rows && flagged > 0 && (
              <Text style={styles.count}>{t('caveoCheck.a4_count', { count: flagged, total: rows.length })}</Text>
            )}
          </View>
        }
        ListEmptyComponent={
          rows ? (
            <Text style={styles.empty}>{t('caveoCheck.a4_empty')}</Text>
          ) : (
            <NotLoaded error={hasFailed ? t('caveoCheck.error') : null} onRetry={tryAgain} />
          )
        }
      />
    </CaveoPage>
  );
}

function ContactRow({ row }: { row: ContactCheckRow }) {
  const t = useT();
  const { key, count } = contactTimeKey(row.at ?? 0, useClock(row));
  const kind = t(row.kind === 'call' ? 'caveoCheck.call' : 'caveoCheck.text');
  return <NumberRow row={row} note={`${kind} · ${t(key, { count })}`} />;
}

function CheckedAt({ time }: { time: number }) {
  const styles = useStyles();
  const t = useT();
  const { key, count } = contactTimeKey(time, useClock(time));
  const checked = t('caveoCheck.checked', { when: t(key, { count }) });
  return <Text style={styles.note}>{`${t('caveoCheck.last_30_days')} · ${checked}`}</Text>;
}

const useStyles = themedStyles((theme) => ({
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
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
  /** As high as with the time of the check, which comes later. */
  words: { flex: 1, gap: 2, minHeight: 43 },
  title: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  count: { ...typography.button, lineHeight: 24, fontWeight: '700', color: theme.dangerText },
  empty: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

import { type RouteProp, useRoute } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { FlatList, ScrollView, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { type RootParamList, useStack } from '#/navigation';
import { homeRoute } from '#/ui/frame';
import { ActionButton } from '#/ui/parts/ActionButton';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RetryBox } from '#/ui/parts/RetryBox';
import { spacing, themedStyles, typography } from '#/ui/theme';
import type { ContactCheckRow } from '../lookup';
import { CategoryLabel } from '../parts/CategoryLabel';
import { CaveoPage } from '../parts/CaveoPage';
import { NumberRow } from '../parts/NumberRow';
import { Verdict } from '../parts/Verdict';
import { categoryLabel } from '../vocabulary';
import { useShareResult } from './useShareResult';

/** What is known of the numbers in a text that another app has shared. */
export function ShareResultScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'CaveoShareResult'>>();
  const styles = useStyles();
  const { goBack, canGoBack, navigate } = useStack();
  const t = useT();
  const { rows, isOutdated, hasFailed, isLoading, retry } = useShareResult(params);
  const done = () => (canGoBack() ? goBack() : navigate(homeRoute() as 'Launcher'));
  const [first] = rows ?? [];
  const failure = hasFailed ? t('caveoCheck.error') : null;

  return (
    <CaveoPage
      title={t('caveoCheck.b_title')}
      rightActions={[{ icon: 'checkmark', onPress: done, accessibilityLabel: t('common.done') }]}
    >
      {!rows && (
        <Page>
          <NotLoaded error={isLoading ? null : failure} onRetry={retry} />
        </Page>
      )}
      {rows && failure && (
        <View style={styles.failure}>
          <RetryBox message={failure} onRetry={retry} busy={isLoading} />
        </View>
      )}
      {rows?.length === 0 && <NoNumber />}
      {rows?.length === 1 && first && <OneNumber row={first} onDone={done} />}
      {rows && rows.length > 1 && <Numbers rows={rows} isOutdated={isOutdated} />}
    </CaveoPage>
  );
}

function Caption() {
  const styles = useStyles();
  const t = useT();
  return <Text style={styles.caption}>{t('caveoCheck.shared_from_texts')}</Text>;
}

function Page({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Caption />
      {children}
    </ScrollView>
  );
}

function NoNumber() {
  const styles = useStyles();
  const { navigate } = useStack();
  const t = useT();
  return (
    <Page>
      <Text role="heading" style={styles.title}>
        {t('caveoCheck.b6_title')}
      </Text>
      <Text style={styles.text}>{t('caveoCheck.b6_sub')}</Text>
      <ActionButton label={t('caveoCheck.open_search')} icon="search-outline" onPress={() => navigate('Search', {})} />
    </Page>
  );
}

function OneNumber({ row, onDone }: { row: ContactCheckRow; onDone: () => void }) {
  const styles = useStyles();
  const { navigate } = useStack();
  const t = useT();
  const { display, e164, verdict } = row;
  return (
    <Page>
      <Text role="heading" style={styles.number}>
        {display}
      </Text>
      {verdict.flagged ? (
        <>
          <Verdict tone="danger" icon="warning-outline">
            {t('search.high_risk_do_not_engage')}
          </Verdict>
          <Text style={styles.title}>{t('caveoCheck.red_flags', { count: verdict.count })}</Text>
          <View style={styles.categories}>
            {verdict.categories.map((slug) => (
              <CategoryLabel key={slug} icon="flag" tint="red">
                {categoryLabel(slug, t)}
              </CategoryLabel>
            ))}
          </View>
          <ActionButton label={t('caveoCheck.see_the_reports')} onPress={() => navigate('Search', { prefill: e164 })} />
        </>
      ) : (
        <>
          <Verdict tone="success" icon="checkmark-circle-outline">
            {t('search.not_on_the_caveo')}
          </Verdict>
          <Text style={styles.text}>{t('search.no_reports_have_been_filed')}</Text>
          <ActionButton label={t('common.done')} onPress={onDone} />
        </>
      )}
    </Page>
  );
}

function Numbers({ rows, isOutdated }: { rows: ContactCheckRow[]; isOutdated: boolean }) {
  const styles = useStyles();
  const t = useT();
  const total = rows.length;
  const flagged = rows.filter(({ verdict }) => verdict.flagged).length;
  return (
    <FlatList
      data={rows}
      keyExtractor={({ e164 }) => e164}
      renderItem={({ item }) => <NumberRow row={item} isOutdated={isOutdated} />}
      contentContainerStyle={styles.list}
      ListHeaderComponent={
        <View style={styles.head}>
          <Caption />
          <Text role="heading" style={[styles.title, flagged > 0 && styles.danger]}>
            {flagged > 0 ? t('caveoCheck.b5_count', { count: flagged, total }) : t('caveoCheck.b5_none', { total })}
          </Text>
        </View>
      }
      ListFooterComponent={<Text style={styles.hint}>{t('caveoCheck.b5_hint')}</Text>}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  page: {
    flexGrow: 1,
    gap: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.md,
    paddingBottom: spacing.lg,
  },
  failure: { paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  list: { paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
  head: { gap: spacing.md, paddingBottom: spacing.sm },
  caption: { ...typography.caption, letterSpacing: 0.8, textTransform: 'uppercase', color: theme.textSecondary },
  title: { ...typography.h2, lineHeight: 30, color: theme.textPrimary },
  danger: { color: theme.dangerText },
  number: { ...typography.h1, fontVariant: ['tabular-nums'], color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 23, color: theme.textSecondary },
  categories: { gap: 10 },
  hint: { paddingTop: spacing.md, ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

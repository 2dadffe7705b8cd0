import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ErrorBanner, IconField } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { enteredNumber } from '#/ui/phoneNumbers';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { TypeChips } from '../parts/TypeChips';
import { VerdictLine } from '../parts/VerdictLine';
import { IDENTIFIER_OPTIONS, type IdentifierOption } from '../vocabulary';
import type { SearchHistoryEntry } from './history';
import type { useSearch } from './useSearch';

/** A search asks for a user name in fewer words than a report does. */
const SEARCH_TYPE_OPTIONS = IDENTIFIER_OPTIONS.map(
  (option): IdentifierOption =>
    option.type === 'username' ? { ...option, placeholder: 'searchPlaceholder.username' } : option,
);

interface Props {
  search: ReturnType<typeof useSearch>;
  /** Stands between the search and what was searched before. */
  children: ReactNode;
}

export function MainView({ search, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { type, text, history } = search;
  const option = SEARCH_TYPE_OPTIONS.find((each) => each.type === type);

  return (
    <>
      <ErrorBanner message={search.error} />
      <TypeChips chosen={type} onChoose={search.chooseType} />
      <IconField
        icon="search-outline"
        aria-label={option && t(option.label)}
        placeholder={option && t(option.placeholder)}
        value={text}
        onChangeText={(next) => search.edit(type === 'phone' ? enteredNumber(next) : next)}
        keyboardType={option?.keyboardType}
        autoCapitalize="none"
        autoCorrect={false}
        // A whole number has to stay in sight, however narrow the phone is.
        maxFontSizeMultiplier={1.3}
        wrapperStyle={styles.field}
        style={styles.input}
      >
        {text !== '' && (
          <Pressable
            role="button"
            aria-label={t('answerSheet.close')}
            onPress={() => search.edit('')}
            style={styles.empty}
          >
            <Ionicons name="close" size={20} color={theme.textMuted} />
          </Pressable>
        )}
      </IconField>
      <ActionButton
        label={t('search.search_type', { type: option ? t(option.label).toLocaleLowerCase() : '' })}
        busy={search.isBusy}
        onPress={search.search}
      />
      {children}
      <Text role="heading" aria-level={2} style={styles.heading}>
        {t('search.recent_searches')}
      </Text>
      {history.length === 0 ? (
        <Text style={styles.note}>{t('search.numbers_usernames_and_emails_you')}</Text>
      ) : (
        <View>
          {history.map((entry) => (
            <HistoryRow key={`${entry.type}-${entry.value}`} entry={entry} onPress={() => search.searchAgain(entry)} />
          ))}
          <TextLink tone="quiet" label={t('search.clear_search_history')} onPress={search.clearHistory} />
        </View>
      )}
    </>
  );
}

interface RowProps {
  entry: SearchHistoryEntry;
  onPress: () => void;
}

function HistoryRow({ entry, onPress }: RowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => pressed && styles.pressed}>
      <VerdictLine verdict={entry.outcome} count={entry.reportCount}>
        <View style={styles.entry}>
          <Ionicons name="time-outline" size={18} color={theme.textMuted} />
          <Text style={styles.value}>{entry.value}</Text>
        </View>
      </VerdictLine>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { minHeight: 60 },
  input: { ...typography.h3, fontWeight: '400', fontVariant: ['tabular-nums'] },
  empty: { width: 48, height: 48, marginRight: -14, alignItems: 'center', justifyContent: 'center' },
  heading: { ...typography.h3, marginTop: spacing.sm, color: theme.textPrimary },
  note: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  pressed: { opacity: 0.6 },
  entry: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  value: { flexShrink: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));

/*
 * Lets the user choose display mode, background and language. Each picker reads the current choice
 * from a shared hook and hands a tap straight to that hook's setter, so there is no draft and no
 * save step. Mode and background share one radio group of chips, while languages get rows of their
 * own. The backgrounds on offer depend on the mode.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { LANGUAGES, type TextKey, useLanguage, useT } from '#/i18n';
import { Chip } from '#/ui/parts/Chip';
import { useColumn } from '#/ui/parts/useColumn';
import { RowCard } from '#/ui/settings';
import { backgroundsForMode, MODE_OPTIONS, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { Section } from '../parts/Section';
import { SettingsPage } from '../parts/SettingsPage';

/** How the app looks and reads on this phone. Every choice applies at once. */
export function PreferencesScreen() {
  const t = useT();
  const styles = useStyles();
  return (
    <SettingsPage title={t('prefs.title')}>
      <Text style={styles.lead}>{t('prefs.subtitle')}</Text>
      <Section title={t('prefs.display')} hint={t('prefs.display.hint')}>
        <DisplayPicker />
      </Section>
      <Section title={t('prefs.background')} hint={t('prefs.background.hint')}>
        <BackgroundPicker />
      </Section>
      <Section title={t('prefs.language')} hint={t('prefs.language.hint')}>
        <LanguagePicker />
      </Section>
    </SettingsPage>
  );
}

function DisplayPicker() {
  const t = useT();
  // Mode comes from the theme hook that `BackgroundPicker` reads too, so a change here also
  // changes the backgrounds listed there.
  const { mode, setMode } = useTheme();
  return <Choices label={t('prefs.display')} options={MODE_OPTIONS} chosen={mode} onChoose={setMode} />;
}

function BackgroundPicker() {
  const t = useT();
  const { mode, backgroundId, setBackground } = useTheme();
  // Worked out on each render from the current mode, so the list cannot lag behind it.
  const options = backgroundsForMode(mode);
  return <Choices label={t('prefs.background')} options={options} chosen={backgroundId} onChoose={setBackground} />;
}

/**
 * `Id` ties the options to `onChoose`, so a setter receives just the ids its options hold.
 * `chosen` is a plain string: a value that matches no option leaves every chip unchosen.
 */
interface ChoicesProps<Id extends string> {
  label: string;
  /**
   * Labels are text keys, translated when the chips are drawn, so the options themselves hold no
   * language.
   */
  options: readonly { id: Id; labelKey: TextKey }[];
  chosen: string;
  onChoose: (id: Id) => void;
}

function Choices<Id extends string>({ label, options, chosen, onChoose }: ChoicesProps<Id>) {
  const t = useT();
  const styles = useStyles();
  const column = useColumn(96);
  // A lone option gets a maximum width of 160, which keeps a single chip from stretching over the
  // whole row.
  return (
    <View role="radiogroup" aria-label={label} style={styles.chips}>
      {options.map(({ id, labelKey }) => (
        <Chip
          key={id}
          role="radio"
          label={t(labelKey)}
          isChosen={id === chosen}
          onPress={() => onChoose(id)}
          style={[column, options.length === 1 && styles.only]}
        />
      ))}
    </View>
  );
}

/**
 * Does not use `Choices`, because a language brings a ready label instead of a text key and is
 * therefore shown without translation.
 */
function LanguagePicker() {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const { lang, setLang } = useLanguage();
  // The icon is hidden from screen readers, as `aria-checked` on the row already tells them which
  // language is chosen.
  return (
    <RowCard role="radiogroup" aria-label={t('prefs.language')}>
      {LANGUAGES.map(({ id, label }) => (
        <Pressable
          key={id}
          role="radio"
          aria-checked={id === lang}
          onPress={() => setLang(id)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <Text style={styles.language}>{label}</Text>
          <Ionicons
            name={id === lang ? 'checkmark-circle' : 'ellipse-outline'}
            size={22}
            color={id === lang ? theme.accent : theme.textMuted}
            aria-hidden
          />
        </Pressable>
      ))}
    </RowCard>
  );
}

/**
 * `flex: 1` on the language name pushes the check mark to the far end of the row.
 */
const useStyles = themedStyles((theme) => ({
  lead: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  only: { maxWidth: 160 },
  row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 14, paddingVertical: 10 },
  pressed: { opacity: 0.7 },
  language: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));

import { useState } from 'react';
import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import icon from '#/assets/images/kestrava-icon-512.png';
import {
  FlagGlyph,
  GUIDE_LANGUAGES,
  phoneLanguage,
  type TextKey,
  translate,
  useLanguage,
  useLanguagePicker,
} from '#/i18n';
import { accentTint, useLowWindow } from '#/ui/frame';
import { colors, radius, spacing, typography } from '#/ui/theme';
import { GateButton, GateScreen, GateTitle } from './GateScreen';

/** The first page a new user sees. The rest of the app keeps its language until Continue. */
export function LanguagePickerScreen() {
  const { setLang } = useLanguage();
  const { markPicked } = useLanguagePicker();
  const isLow = useLowWindow();
  const [fromPhone] = useState(phoneLanguage);
  const [selected, setSelected] = useState<string>(fromPhone ?? 'en');

  const text = (key: TextKey, language = selected) => translate(language, key);
  const otherHeadings = GUIDE_LANGUAGES.filter(({ id }) => id !== selected).map(({ id }) =>
    text('guidePicker.heading', id),
  );

  const confirm = () => {
    setLang(selected);
    void markPicked();
  };

  return (
    <GateScreen
      footer={
        <>
          <GateButton label={text('guidePicker.continue')} onPress={confirm} />
          <Text style={styles.note}>{text('guidePicker.footer')}</Text>
        </>
      }
    >
      <Image source={icon} style={[styles.icon, isLow && styles.smallIcon]} alt="Kestrava" />
      <GateTitle>{text('guidePicker.heading')}</GateTitle>
      <Text style={styles.otherHeadings}>{otherHeadings.join(' · ')}</Text>
      <View role="radiogroup" aria-label={text('guidePicker.heading')} style={[styles.rows, isLow && styles.closeRows]}>
        {GUIDE_LANGUAGES.map(({ id, name, flag }) => {
          const isSelected = id === selected;
          return (
            <Pressable
              key={id}
              role="radio"
              aria-checked={isSelected}
              aria-label={name}
              onPress={() => setSelected(id)}
              style={[styles.row, isLow && styles.lowRow, isSelected && styles.selectedRow]}
            >
              <FlagGlyph id={id} flag={flag} style={styles.flag} />
              <View style={styles.names}>
                <Text style={styles.name}>{name}</Text>
                {id === fromPhone && <Text style={styles.fromPhone}>{text('guidePicker.from_phone', id)}</Text>}
              </View>
              <View style={[styles.mark, isSelected && styles.selectedMark]}>
                {isSelected && <View style={styles.markDot} />}
              </View>
            </Pressable>
          );
        })}
      </View>
    </GateScreen>
  );
}

const styles = StyleSheet.create({
  icon: { alignSelf: 'center', width: 132, height: 132, borderRadius: 30, marginBottom: spacing.lg },
  smallIcon: { width: 56, height: 56, borderRadius: 14, marginBottom: 12 },
  otherHeadings: {
    ...typography.caption,
    lineHeight: 19,
    marginTop: spacing.sm,
    color: colors.textMuted,
    textAlign: 'center',
  },
  rows: { gap: 10, marginTop: spacing.lg },
  closeRows: { gap: spacing.sm, marginTop: spacing.md },
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  lowRow: { minHeight: 52, paddingVertical: spacing.xs },
  selectedRow: { borderColor: colors.accent, backgroundColor: accentTint(colors.accent) },
  flag: { ...typography.h1, lineHeight: 36, fontWeight: '400' },
  names: { flex: 1 },
  name: { ...typography.button, lineHeight: 24, color: colors.textPrimary },
  fromPhone: { ...typography.caption, lineHeight: 18, color: colors.textMuted },
  mark: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.textMuted,
  },
  selectedMark: { borderColor: colors.accent },
  markDot: { width: 10, height: 10, borderRadius: 5, backgroundColor: colors.accent },
  note: { ...typography.caption, lineHeight: 18, marginTop: 12, color: colors.textMuted, textAlign: 'center' },
});

import { Pressable, StyleSheet, Text, View } from 'react-native';
import { FlagGlyph, GUIDE_LANGUAGES, type LanguageId, type TextKey, useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { Sheet } from '#/ui/parts/Sheet';
import { colors, NightTheme, radius, typography } from '#/ui/theme';

interface Props {
  visible: boolean;
  current: LanguageId;
  onSelect(lang: LanguageId): void;
  onClose(): void;
  titleKey?: TextKey;
  subtitleKey?: TextKey;
  /** On a page with the tab bar. */
  tabBarRoom?: number;
}

/** The choice of a language for one part of the guide. It looks the same by day: the player, too, is always dark. */
export function TourLanguageSheet({
  visible,
  current,
  onSelect,
  onClose,
  titleKey = 'guideScreen.watch_in',
  subtitleKey = 'guideScreen.only_video',
  tabBarRoom,
}: Props) {
  const t = useT();
  return (
    <NightTheme>
      <Sheet title={t(titleKey)} isOpen={visible} onClose={onClose} tabBarRoom={tabBarRoom}>
        <View>
          <Text role="heading" aria-level={2} style={styles.title}>
            {t(titleKey)}
          </Text>
          <Text style={styles.subtitle}>{t(subtitleKey)}</Text>
        </View>
        <View role="radiogroup" aria-label={t(titleKey)} style={styles.languages}>
          {GUIDE_LANGUAGES.map(({ id, name, flag, voice }) => {
            const isCurrent = id === current;
            return (
              <Pressable
                key={id}
                role="radio"
                aria-checked={isCurrent}
                aria-label={`${name} · ${voice}`}
                onPress={() => onSelect(id)}
                style={({ pressed }) => [styles.row, isCurrent && styles.currentRow, pressed && styles.pressed]}
              >
                <FlagGlyph id={id} flag={flag} style={styles.flag} />
                <View style={styles.words}>
                  <Text style={styles.name}>{name}</Text>
                  <Text style={styles.voice}>{voice}</Text>
                </View>
                <View style={[styles.circle, isCurrent && styles.currentCircle]}>
                  {isCurrent && <View style={styles.dot} />}
                </View>
              </Pressable>
            );
          })}
        </View>
      </Sheet>
    </NightTheme>
  );
}

const styles = StyleSheet.create({
  title: { ...typography.h3, lineHeight: 26, color: colors.textPrimary },
  subtitle: { ...typography.body, lineHeight: 21, marginTop: 4, color: colors.textSecondary },
  languages: { gap: 8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: colors.border,
  },
  currentRow: { borderColor: colors.accent, backgroundColor: accentTint(colors.accent) },
  pressed: { opacity: 0.7 },
  flag: { ...typography.h2, lineHeight: 30, fontWeight: '400' },
  words: { flex: 1 },
  name: { ...typography.bodyBold, lineHeight: 22, color: colors.textPrimary },
  voice: { ...typography.caption, lineHeight: 18, color: colors.textSecondary },
  circle: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    borderColor: colors.textMuted,
    alignItems: 'center',
    justifyContent: 'center',
  },
  currentCircle: { borderColor: colors.accent },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: colors.accent },
});

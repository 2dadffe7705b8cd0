import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Image, type ImageSourcePropType, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useT } from '#/i18n';
import { FOOTER_GAP, type IconName, ScreenHeader } from '#/ui/frame';
import { openAddress } from '#/ui/links';
import { ActionButton } from '#/ui/parts/ActionButton';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { usePictureColors } from './pictureColors';

interface ComingSoonChip {
  icon: IconName;
  label: string;
}

interface Props {
  /** Stands beside the title, in the header too. */
  logo?: ImageSourcePropType;
  /** Stands beside the title in the logo's place. */
  logoIcon?: IconName;
  title: string;
  premise: string;
  chips: readonly ComingSoonChip[];
  onBack?: () => void;
  websiteUrl?: string;
  /** The space above the title. */
  copyGap?: number;
  /** A picture of what the sub-app will look like. */
  children: ReactNode;
}

/** The page of a sub-app that is announced and not open yet. */
export function ComingSoonScaffold(props: Props) {
  const { logo, logoIcon, title, premise, chips, onBack, websiteUrl, copyGap = 22, children } = props;
  const t = useT();
  const styles = useStyles();
  const { bottom } = useSafeAreaInsets();
  const { surface, border, accent } = usePictureColors();
  const frame = { backgroundColor: surface, borderColor: border };
  return (
    <>
      <ScreenHeader title={title} logo={logo} onBack={onBack} />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.page, { paddingBottom: Math.max(bottom, FOOTER_GAP) }]}
      >
        {children}
        <View style={[styles.titleRow, { marginTop: copyGap }]}>
          {logoIcon ? (
            <View style={[styles.mark, frame]}>
              <Ionicons name={logoIcon} size={24} color={accent} aria-hidden />
            </View>
          ) : (
            logo && <Image source={logo} style={[styles.mark, frame]} />
          )}
          <View style={styles.titles}>
            <Text style={styles.eyebrow}>By Kestrava</Text>
            <Text style={styles.title}>{title}</Text>
          </View>
        </View>
        <Text style={styles.premise}>{premise}</Text>
        <View style={styles.chips}>
          {chips.map(({ icon, label }) => (
            <View key={label} style={[styles.chip, frame]}>
              <Ionicons name={icon} size={15} color={accent} aria-hidden />
              <Text style={styles.chipLabel}>{label}</Text>
            </View>
          ))}
        </View>
        {websiteUrl && (
          <ActionButton
            icon="open-outline"
            label={t('comingSoon.view_website')}
            onPress={() => openAddress(websiteUrl)}
            style={[styles.button, { backgroundColor: accent, borderColor: accent }]}
          />
        )}
        <Text style={styles.foot}>{t('comingSoon.foot')}</Text>
      </ScrollView>
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { paddingHorizontal: spacing.lg, paddingTop: 18 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  mark: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
  },
  titles: { flex: 1, gap: 2 },
  eyebrow: { ...typography.tiny, letterSpacing: 1.4, textTransform: 'uppercase', color: theme.textSecondary },
  title: { ...typography.h1, lineHeight: 36, color: theme.textPrimary },
  premise: { ...typography.body, lineHeight: 23, marginTop: spacing.md, color: theme.textSecondary },
  chips: { alignItems: 'flex-start', gap: spacing.sm, marginTop: spacing.md },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderRadius: radius.lg,
    borderWidth: StyleSheet.hairlineWidth,
  },
  chipLabel: { flexShrink: 1, ...typography.small, lineHeight: 19, color: theme.textPrimary },
  // The icon stands after the words.
  button: { alignSelf: 'flex-start', flexDirection: 'row-reverse', marginTop: spacing.lg, borderRadius: radius.lg },
  foot: { ...typography.caption, lineHeight: 18, marginTop: spacing.lg, color: theme.textSecondary },
}));

/*
 * Shows the photo just taken with the results of its checks, and lets the user keep it or take
 * another. Tapping the photo opens it full screen from the same file; that zoom is the only state
 * held here. The checks inform and do not block: the button to use the photo works whatever the
 * verdict says. The header's back button means a retake, not leaving the screen.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { type ReactNode, useState } from 'react';
import { Image, Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { BalancedText } from '#/platform/balancedText';
import type { IconName } from '#/ui/frame';
import { Dialog, SecureModal } from '#/ui/modal';
import { ActionButton } from '#/ui/parts/ActionButton';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CaptureHeader } from './CaptureHeader';
import type { PassportVerdict } from './captureRules';
import type { Shot } from './documentCapture';

const MAX_WIDTH = 342;
/** On a short phone the photo gives way, so that the three checks below it stay in sight. */
const MIN_WIDTH = 220;
/**
 * Height set aside for everything but the photo. Raise it when a text or button is added, or the
 * checks slide out of sight on short phones.
 */
const TEXTS_HEIGHT = 470;

/**
 * Verdict fields in the order they are shown. The field name also serves as the React key, so each
 * may appear once.
 */
const CHECKS: [keyof PassportVerdict, TextKey][] = [
  ['corners', 'idCapture.tick_corners'],
  ['sharp', 'idCapture.tick_sharp'],
  ['noGlare', 'idCapture.tick_glare'],
];

interface Props {
  /**
   * Its verdict may be absent, in which case the three checks are drawn as undecided.
   */
  shot: Shot;
  step: ReactNode;
  onUse(): void;
  onRetake(): void;
}

/** The user looks at the photo before anybody else does, and decides. */
export function PhotoReview({ shot, step, onUse, onRetake }: Props) {
  const styles = useStyles();
  const t = useT();
  const [isZoomed, setZoomed] = useState(false);
  const window = useWindowDimensions();
  // Taken from the photo itself, so the preview shows it undistorted whatever its proportions.
  const aspect = shot.width / shot.height;
  // The width at which the photo just fills the free height. With an aspect of 1.5 and a window
  // 667 high that is 197 * 1.5 = 295.5. At a height of 600 it would be 195, so the minimum of 220
  // applies and the content may need to scroll.
  const room = Math.max(MIN_WIDTH, (window.height - TEXTS_HEIGHT) * aspect);
  // The smallest limit wins, so on a very narrow window the photo can still be less than
  // `MIN_WIDTH`.
  const width = Math.min(MAX_WIDTH, window.width - 2 * spacing.lg, room);
  const photo = { uri: shot.uri };

  return (
    <>
      <CaptureHeader onBack={onRetake} step={step} title={t('idCapture.check_title')} text={t('idCapture.check_sub')} />
      <ScrollView contentContainerStyle={styles.content}>
        <Pressable role="button" aria-label={t('idCapture.check_kept')} onPress={() => setZoomed(true)}>
          <Image source={photo} style={[styles.photo, { width, height: width / aspect }]} />
        </Pressable>
        <BalancedText style={styles.note}>{t('idCapture.check_kept')}</BalancedText>
        <View style={styles.checks}>
          {CHECKS.map(([check, label]) => (
            <Check key={check} holds={shot.verdict?.[check] as boolean | undefined} label={t(label)} />
          ))}
        </View>
      </ScrollView>
      <View style={styles.foot}>
        <ActionButton label={t('idCapture.use_photo')} onPress={onUse} />
        <ActionButton label={t('idCapture.retake')} tone="neutral" onPress={onRetake} />
      </View>

      <SecureModal visible={isZoomed} onRequestClose={() => setZoomed(false)}>
        <Dialog label={t('idCapture.check_title')} style={styles.fill}>
          <Pressable role="button" aria-label={t('common.done')} onPress={() => setZoomed(false)} style={styles.zoom}>
            <Image source={photo} style={StyleSheet.absoluteFill} resizeMode="contain" />
          </Pressable>
        </Dialog>
      </SecureModal>
    </>
  );
}

/**
 * `holds` has three meanings: true passed, false failed, undefined not judged. Testing only for
 * falsehood would show a photo without a verdict as a bad one.
 */
function Check({ holds, label }: { holds?: boolean; label: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  // A failed check gets the warning colour, as advice to look again, and the icon's shape differs
  // too, so the result does not rest on colour alone.
  const [icon, color]: [IconName, string] =
    holds === undefined
      ? ['ellipse-outline', theme.textMuted]
      : holds
        ? ['checkmark-circle', theme.success]
        : ['alert-circle', theme.warning];
  return (
    <View style={styles.check}>
      <Ionicons name={icon} size={24} color={color} />
      <Text style={styles.checkLabel}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.md,
  },
  photo: { borderRadius: radius.md, backgroundColor: theme.surface },
  note: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  checks: { alignSelf: 'stretch', gap: 12, marginTop: spacing.sm },
  check: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  checkLabel: { flex: 1, ...typography.h3, lineHeight: 26, fontWeight: '400', color: theme.textPrimary },
  foot: { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingTop: spacing.sm, paddingBottom: spacing.md },
  fill: { flex: 1 },
  zoom: { flex: 1, backgroundColor: 'rgba(0,0,0,0.92)' },
}));

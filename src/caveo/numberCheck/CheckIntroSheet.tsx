/*
 * Explains the check in three points and offers two ways out: turn it on, or not now. The sheet
 * decides nothing itself: the parent opens and closes it through `isOpen` and passes in the error
 * to show.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { ErrorBanner } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sheet } from '#/ui/parts/Sheet';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  isOpen: boolean;
  /**
   * Shown right above the buttons, so that after a failed attempt the reason stands next to the
   * button that tries again.
   */
  error: string | null;
  /**
   * Pressing the button does not close the sheet; the parent has to set `isOpen` to false once
   * turning on has worked.
   */
  onTurnOn: () => void;
  /**
   * Called both when the sheet itself is dismissed and by "not now", so the parent cannot tell the
   * two apart.
   */
  onClose: () => void;
}

/** Says what the check does before the phone asks for access. */
export function CheckIntroSheet({ isOpen, error, onTurnOn, onClose }: Props) {
  const styles = useStyles();
  const t = useT();
  return (
    <Sheet title={t('caveoCheck.card_title')} isOpen={isOpen} onClose={onClose}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          {t('caveoCheck.card_title')}
        </Text>
        <Text style={styles.badge}>{t('caveoCheck.new_badge')}</Text>
      </View>
      <Point icon="chatbubbles-outline" text={t('caveoCheck.sheet_1')} />
      <Point icon="lock-closed-outline" text={t('caveoCheck.sheet_2')} />
      <Point icon="toggle-outline" text={t('caveoCheck.sheet_3')} />
      <Text style={styles.note}>{t('caveoCheck.sheet_next')}</Text>
      <ErrorBanner message={error} />
      <View>
        <ActionButton label={t('caveoCheck.turn_on')} onPress={onTurnOn} />
        <TextLink tone="quiet" label={t('caveoCheck.not_now')} onPress={onClose} />
      </View>
    </Sheet>
  );
}

function Point({ icon, text }: { icon: IconName; text: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.point}>
      <Ionicons name={icon} size={20} color={theme.accent} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * `overflow: 'hidden'` is there because iOS does not clip a text's background to its rounded
 * corners without it. `flex: 1` on `text` makes a long point wrap beside its icon instead of
 * running past the edge.
 */
const useStyles = themedStyles((theme) => ({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  title: { ...typography.h2, flexShrink: 1, color: theme.textPrimary },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    ...typography.tiny,
    fontWeight: '700',
    color: theme.accentInk,
    backgroundColor: theme.accent,
    borderRadius: radius.sm,
    overflow: 'hidden',
  },
  point: { flexDirection: 'row', gap: 14 },
  text: { ...typography.body, flex: 1, lineHeight: 23, color: theme.textPrimary },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

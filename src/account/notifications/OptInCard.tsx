/*
 * Offers to turn notifications on, and goes away once they are allowed or the offer is dismissed.
 * Both hooks start with true, so nothing is drawn until the phone and the storage have answered.
 */
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { Card } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { useColumn } from '#/ui/parts/useColumn';
import { themedStyles, typography } from '#/ui/theme';
import { useOptInCard } from './useOptInCard';
import { usePermission } from './usePermission';

/** Invites the user to allow notifications, until she has answered. */
export function OptInCard() {
  const t = useT();
  const styles = useStyles();
  const column = useColumn(110);
  const { isGranted, turnOn } = usePermission();
  const { isDismissed, dismiss } = useOptInCard();
  // Has to stay below the hooks, which must run on each render even when the card is hidden.
  if (isGranted || isDismissed) return null;

  const accept = async () => {
    // False means a refusal at the prompt, which counts as a dismissal. When the system settings
    // were opened instead, `turnOn` gives true and the card is not dismissed.
    if (!(await turnOn())) dismiss();
  };
  return (
    <Card style={styles.card}>
      <Text style={styles.title}>{t('notifications.turn_on_alerts')}</Text>
      <Text style={styles.text}>{t('notifications.well_tell_you_about_safety')}</Text>
      <View style={styles.buttons}>
        <ActionButton label={t('notifications.turn_on')} onPress={accept} style={column} />
        <ActionButton label={t('notifications.not_now')} tone="neutral" plain onPress={dismiss} style={column} />
      </View>
    </Card>
  );
}

const useStyles = themedStyles((theme) => ({
  card: { gap: 8 },
  title: { ...typography.h3, color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 4 },
}));

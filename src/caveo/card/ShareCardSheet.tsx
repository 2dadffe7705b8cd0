/*
 * Previews a finished card with a warning, a note on its limit, and buttons to share or cancel. It
 * holds no state: `card` decides both what is drawn and whether the sheet is open, so the two
 * can't disagree. The owner closes it by setting `card` to null.
 */
import { Image, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Sheet } from '#/ui/parts/Sheet';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, themedStyles, typography } from '#/ui/theme';

interface Props {
  /** The picture as base64 text, or null. */
  card: string | null;
  /**
   * Called on a press, with no closing here; `ShareCardButton` clears the card itself.
   */
  onShare: () => void;
  /**
   * Serves both the cancel link and the sheet's own way of closing.
   */
  onCancel: () => void;
}

/** The card as others will see it, and what may be done with it. */
export function ShareCardSheet({ card, onShare, onCancel }: Props) {
  const styles = useStyles();
  const t = useT();
  return (
    <Sheet title={t('shareCard.title')} isOpen={card !== null} onClose={onCancel}>
      <Text role="heading" style={styles.title}>
        {t('shareCard.title')}
      </Text>
      <Text style={styles.warning}>{t('shareCard.warning')}</Text>
      <Image
        source={{ uri: `data:image/png;base64,${card}` }}
        alt={t('shareCard.title')}
        aria-label={t('shareCard.title')}
        resizeMode="contain"
        style={styles.card}
      />
      <Text style={styles.limit}>{t('shareCard.limit')}</Text>
      <View>
        <ActionButton label={t('shareCard.share')} icon="share-social-outline" onPress={onShare} />
        <TextLink tone="quiet" label={t('common.cancel')} onPress={onCancel} />
      </View>
    </Sheet>
  );
}

/**
 * The card's height follows from its width: 350 wide gives 350 × 14 / 25 = 196 high.
 */
const useStyles = themedStyles((theme) => ({
  title: { ...typography.h2, color: theme.textPrimary },
  warning: { ...typography.body, lineHeight: 23, color: theme.textPrimary },
  card: { width: '100%', aspectRatio: 25 / 14, borderRadius: radius.md, overflow: 'hidden' },
  limit: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

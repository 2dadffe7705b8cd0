import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { InitialAvatar } from '#/ui/avatars';
import { TouchLayer } from '#/ui/parts/TouchLayer';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { MoreButton } from '../parts/MoreButton';
import type { BoardShout } from './client';
import { formatRemaining, posterFacts, TYPE_LABEL } from './rules';
import { TypeTag } from './TypeTag';

interface Props {
  post: BoardShout;
  /** The time left is worked out for this time. */
  now: number;
  onPress(): void;
  /** Also reached by holding the card. */
  onMore?: () => void;
}

const CARD_HOLD_MS = 350;

/** One notice on the board. */
export function ShoutCard({ post, now, onPress, onMore }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { type, headline, body, expiresAt, poster } = post;
  const typeLabel = t(TYPE_LABEL[type]);
  return (
    <View style={styles.card}>
      <View style={styles.content}>
        <View style={[styles.head, onMore && styles.besideMore]}>
          <TypeTag>{typeLabel}</TypeTag>
          <Text style={styles.time}>{formatRemaining(expiresAt, t, now)}</Text>
        </View>
        <Text style={styles.headline}>{headline}</Text>
        {!!body && (
          <Text style={styles.body} numberOfLines={1}>
            {body}
          </Text>
        )}
        <View style={styles.poster}>
          <InitialAvatar name={poster.name} size={32} />
          <View style={styles.about}>
            <View style={styles.nameRow}>
              <Text style={styles.name} numberOfLines={1}>
                {poster.name}
              </Text>
              {poster.verified && <Ionicons name="checkmark-circle" size={15} color={theme.success} />}
            </View>
            <Text style={styles.facts} numberOfLines={1}>
              {posterFacts(poster)}
            </Text>
          </View>
        </View>
      </View>
      <TouchLayer
        label={t('shoutCard.v0_headline', { v0: typeLabel, headline })}
        onPress={onPress}
        onLongPress={onMore}
        delayLongPress={CARD_HOLD_MS}
      />
      {onMore && (
        <View style={styles.more}>
          <MoreButton onPress={onMore} />
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    marginBottom: 12,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  content: { gap: 6, padding: spacing.md },
  /** Large letters need two lines. */
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.sm },
  besideMore: { paddingRight: 36 },
  more: { position: 'absolute', top: 2, right: 2 },
  time: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  headline: { ...typography.button, lineHeight: 23, color: theme.textPrimary },
  body: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  poster: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 6 },
  about: { flex: 1 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  name: { flexShrink: 1, ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  facts: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

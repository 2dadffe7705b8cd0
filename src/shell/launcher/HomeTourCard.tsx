import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { dismissTourCard, getTourCard } from '#/guide';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { useLoaded } from '#/ui/loading';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** Invites new users to the tour, until the back end knows that they have seen it or closed this card. */
export function HomeTourCard({ onOpen }: { onOpen: () => void }) {
  const { token } = useAuth();
  const { theme } = useTheme();
  const styles = useStyles();
  const t = useT();
  const { value: card, hasFailed } = useLoaded(getTourCard);
  const [isClosed, setClosed] = useState(false);

  const close = () => {
    setClosed(true);
    if (token) inBackground(dismissTourCard(token));
  };
  if (card?.show !== true || hasFailed || isClosed) return null;
  return (
    <View style={styles.card}>
      <Pressable
        role="button"
        aria-label={t('guideHome.title')}
        onPress={onOpen}
        style={({ pressed }) => [styles.invitation, pressed && styles.pressed]}
      >
        <View style={styles.play} aria-hidden>
          <Ionicons name="play" size={18} color={theme.white} />
        </View>
        <View style={styles.words}>
          <Text style={styles.title} numberOfLines={1}>
            {t('guideHome.title')}
          </Text>
          <Text style={styles.subtitle} numberOfLines={1}>
            {t('guideHome.subtitle')}
          </Text>
        </View>
      </Pressable>
      <Pressable role="button" aria-label={t('guideHome.close')} onPress={close} style={styles.close}>
        <Ionicons name="close" size={20} color={theme.textMuted} />
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: accentTint(theme.accent, '80'),
    backgroundColor: accentTint(theme.accent),
  },
  invitation: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingLeft: 14,
    paddingVertical: spacing.sm,
  },
  pressed: { opacity: 0.7 },
  play: {
    width: 36,
    height: 36,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  words: { flex: 1, gap: 2 },
  title: { ...typography.bodyBold, color: theme.textPrimary },
  subtitle: { ...typography.caption, color: theme.textSecondary },
  close: { width: 48, minHeight: 48, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { dismissTourCard, getTourCard } from '#/guide';
import { useT } from '#/i18n';
import { accentTint } from '#/ui/frame';
import { TouchLayer } from '#/ui/parts/TouchLayer';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** Invites new users to the tour, until the back end knows that they have seen it or closed this card. */
export function HomeTourCard({ onOpen }: { onOpen: () => void }) {
  const { token } = useAuth();
  const { theme } = useTheme();
  const styles = useStyles();
  const t = useT();
  const [isOffered, setOffered] = useState(false);
  const [isClosed, setClosed] = useState(false);

  useEffect(() => {
    if (!token) return;
    let isCurrent = true;
    getTourCard(token)
      .then(({ show }) => show === true)
      .catch(() => false)
      .then((isNow) => isCurrent && setOffered(isNow));
    return () => {
      isCurrent = false;
    };
  }, [token]);

  const close = () => {
    setClosed(true);
    if (token) inBackground(dismissTourCard(token));
  };
  if (!token || !isOffered || isClosed) return null;
  return (
    <View style={styles.card}>
      <View style={styles.invitation} aria-hidden>
        <View style={styles.play}>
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
      </View>
      <TouchLayer label={t('guideHome.title')} onPress={onOpen} />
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

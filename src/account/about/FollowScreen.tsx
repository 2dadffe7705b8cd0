import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { useT } from '#/i18n';
import { openAddress } from '#/ui/links';
import { RowCard } from '#/ui/settings';
import { colors, radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { Section } from '../parts/Section';
import { SettingsPage } from '../parts/SettingsPage';
import { BrandMark } from './BrandMark';
import { SOCIAL_PLATFORMS } from './brandMarks';
import { getSocialLinks, type SocialLink } from './socialLinks';

/** The maker's accounts elsewhere. Without an answer they all read "Coming soon". */
export function FollowScreen() {
  const t = useT();
  const styles = useStyles();
  const [links, setLinks] = useState(new Map<unknown, SocialLink>());

  useEffect(() => {
    getSocialLinks().then(setLinks, ignoreFailure);
  }, []);

  return (
    <SettingsPage title={t('follow.follow_kestrava')}>
      <Text style={styles.lead}>{t('follow.the_official_kestrava_accounts_across')}</Text>
      <Section title={t('follow.social_channels')}>
        <RowCard>
          {SOCIAL_PLATFORMS.map(({ slug, label }) => (
            <PlatformRow key={slug} slug={slug} label={label} link={links.get(slug)} />
          ))}
        </RowCard>
      </Section>
    </SettingsPage>
  );
}

function PlatformRow({ slug, label, link }: { slug: string; label: string; link?: SocialLink }) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  if (!link?.url) {
    return (
      <View accessible aria-label={t('follow.label_coming_soon', { label })} style={[styles.row, styles.later]}>
        <View style={styles.tile}>
          <BrandMark platform={slug} color={colors.textMuted} />
        </View>
        <Text style={[styles.label, styles.laterLabel]}>{label}</Text>
        <Text style={styles.soon}>{t('follow.coming_soon')}</Text>
      </View>
    );
  }
  const { url, handle } = link;
  return (
    <Pressable
      role="link"
      aria-label={t('follow.labelv1', { label, v1: handle && `, ${handle}` })}
      onPress={() => openAddress(url)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.tile}>
        <BrandMark platform={slug} />
      </View>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        {!!handle && (
          <Text style={styles.handle} numberOfLines={1}>
            {handle}
          </Text>
        )}
      </View>
      <Ionicons name="open-outline" size={16} color={theme.textMuted} aria-hidden />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 12,
    paddingVertical: 10,
  },
  later: { opacity: 0.85 },
  pressed: { opacity: 0.7 },
  // The marks are light: their ground is dark by day, too.
  tile: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    backgroundColor: colors.background,
  },
  words: { flex: 1, gap: 2 },
  label: { ...typography.bodyBold, color: theme.textPrimary },
  laterLabel: { flex: 1, color: theme.textSecondary },
  handle: { ...typography.caption, color: theme.textSecondary },
  soon: { ...typography.caption, fontWeight: '600', color: theme.soon },
}));

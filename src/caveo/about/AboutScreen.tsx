import { Image, ScrollView, Text, View } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { spacing, themedStyles } from '#/ui/theme';
import { CaveoPage } from '../parts/CaveoPage';

export function AboutScreen() {
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  return (
    <CaveoPage title={t('profile.about_caveo')} logo={logo} onBack={goBack}>
      <ScrollView contentContainerStyle={styles.page}>
        <View style={styles.brand}>
          <Image source={logo} alt="" style={styles.logo} />
          <Text style={styles.name}>{t('about.caveo')}</Text>
          <Text style={styles.reports}>{t('about.reports')}</Text>
          <Text style={styles.tagline}>{t('about.report_share_protect')}</Text>
        </View>
        <Text style={styles.text}>{t('about.the_safety_app_for_verified')}</Text>
      </ScrollView>
    </CaveoPage>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { gap: spacing.xl, paddingHorizontal: spacing.lg, paddingVertical: spacing.xxl },
  brand: { alignItems: 'center', gap: 6 },
  logo: { width: 100, height: 100, marginBottom: spacing.md, borderRadius: 24 },
  name: { fontSize: 28, lineHeight: 36, fontWeight: '700', letterSpacing: 8, color: theme.textPrimary },
  reports: { fontSize: 14, lineHeight: 20, fontWeight: '600', letterSpacing: 5, color: theme.accent },
  tagline: { marginTop: spacing.sm, fontSize: 15, lineHeight: 22, fontStyle: 'italic', color: theme.textMuted },
  text: { fontSize: 16, lineHeight: 26, textAlign: 'center', color: theme.textSecondary },
}));

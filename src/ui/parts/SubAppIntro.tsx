import { Image, type ImageSourcePropType, Text, View } from 'react-native';
import { spacing, themedStyles, typography } from '#/ui/theme';

interface Props {
  logo: ImageSourcePropType;
  name: string;
  /** What it is about, in a word. */
  subject?: string;
  /** Who makes it. */
  byline?: string;
  tagline: string;
  paragraphs: readonly string[];
}

/** What a sub-app's page about itself shows. */
export function SubAppIntro({ logo, name, subject, byline, tagline, paragraphs }: Props) {
  const styles = useStyles();
  return (
    <View style={styles.page}>
      <View style={styles.brand}>
        <Image source={logo} style={styles.logo} />
        <Text style={styles.name}>{name}</Text>
        {subject && <Text style={styles.subject}>{subject}</Text>}
        {byline && <Text style={styles.byline}>{byline}</Text>}
        <Text style={styles.tagline}>{tagline}</Text>
      </View>
      {paragraphs.map((text) => (
        <Text key={text} style={styles.text}>
          {text}
        </Text>
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { gap: spacing.lg, paddingHorizontal: spacing.lg, paddingVertical: spacing.xxl },
  brand: { alignItems: 'center', gap: 6, marginBottom: spacing.sm },
  logo: { width: 100, height: 100, marginBottom: spacing.md, borderRadius: 24 },
  name: { ...typography.h1, lineHeight: 36, letterSpacing: 8, color: theme.textPrimary },
  subject: { ...typography.bodyBold, lineHeight: 22, letterSpacing: 5, color: theme.accent },
  byline: { ...typography.body, lineHeight: 22, fontStyle: 'italic', color: theme.accent },
  tagline: {
    marginTop: spacing.sm,
    ...typography.body,
    lineHeight: 22,
    fontStyle: 'italic',
    textAlign: 'center',
    color: theme.textSecondary,
  },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));

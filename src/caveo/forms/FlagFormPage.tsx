import Ionicons from '@expo/vector-icons/Ionicons';
import { type ReactNode, useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { ErrorBanner } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CaveoPage } from '../parts/CaveoPage';
import { type FieldProblem, FormState } from './FormState';
import type { Tone } from './fields';

interface Props {
  tab: 'ReportForm' | 'GreenFlagForm';
  /** The name of the page, in the bar above it. */
  name: string;
  title: string;
  subtitle: string;
  /** Why the form could not be sent, where no field is to blame. It stays in sight however far the form is scrolled. */
  message: string | null;
  problem: FieldProblem | null;
  isLocked: boolean;
  onBack?: () => void;
  children: ReactNode;
}

/** What stays clear above the field that the form scrolls to. */
const ABOVE = spacing.md;

/** The page of both forms. */
export function FlagFormPage({ title, subtitle, message, children, ...rest }: Props) {
  const { problem, isLocked, ...page } = rest;
  const styles = useStyles();
  const scroll = useRef<ScrollView>(null);
  const form = useRef<View>(null);

  function scrollTo(field: View) {
    if (form.current) field.measureLayout(form.current, (_left, top) => scroll.current?.scrollTo({ y: top - ABOVE }));
  }

  return (
    <FlagPage {...page}>
      {message && (
        <View style={styles.message}>
          <ErrorBanner message={message} />
        </View>
      )}
      <ScrollView ref={scroll} keyboardShouldPersistTaps="handled">
        <View ref={form} style={styles.form}>
          <View style={styles.head}>
            <Text role="heading" style={styles.title}>
              {title}
            </Text>
            <Text style={styles.subtitle}>{subtitle}</Text>
          </View>
          <FormState value={{ problem, scrollTo, isLocked }}>{children}</FormState>
        </View>
      </ScrollView>
    </FlagPage>
  );
}

type FlagPageProps = Pick<Props, 'tab' | 'name' | 'onBack' | 'children'>;

function FlagPage({ tab, name, onBack, children }: FlagPageProps) {
  const { theme } = useTheme();
  const color = tab === 'ReportForm' ? theme.danger : theme.success;
  return (
    <CaveoPage tab={tab} title={name} glyph={{ name: 'flag', color }} onBack={onBack}>
      {children}
    </CaveoPage>
  );
}

interface SubmittedProps extends Omit<FlagPageProps, 'children'> {
  title: string;
  text: string;
  button: string;
  tone: Tone;
  onDone: () => void;
}

/** In the form's place once the flag has been filed. */
export function SubmittedPage({ title, text, button, tone, onDone, ...page }: SubmittedProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <FlagPage {...page}>
      <View style={styles.submitted}>
        <View style={styles.badge}>
          <Ionicons name="checkmark" size={44} color={theme.success} />
        </View>
        <Text role="heading" style={styles.submittedTitle}>
          {title}
        </Text>
        <Text style={styles.submittedText}>{text}</Text>
        <ActionButton label={button} tone={tone} onPress={onDone} style={styles.done} />
      </View>
    </FlagPage>
  );
}

const useStyles = themedStyles((theme) => ({
  message: { paddingHorizontal: spacing.lg, paddingVertical: 12 },
  form: { gap: 22, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
  head: { gap: 4 },
  title: { ...typography.h2, lineHeight: 30, color: theme.textPrimary },
  subtitle: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  submitted: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, padding: spacing.lg },
  badge: {
    width: 92,
    height: 92,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 46,
    borderWidth: 1,
    borderColor: theme.successBorder,
    backgroundColor: theme.successBg,
  },
  submittedTitle: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  submittedText: { ...typography.body, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
  done: { alignSelf: 'stretch', marginTop: spacing.sm },
}));

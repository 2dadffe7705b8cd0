import { type ReactNode, type Ref, useState } from 'react';
import { ActivityIndicator, ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { useT } from '#/i18n';
import { ActionButton, type ActionButtonProps } from '#/ui/parts/ActionButton';
import { Chip } from '#/ui/parts/Chip';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { TextLink } from '#/ui/parts/TextLink';
import { Toggle } from '#/ui/parts/Toggle';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';

interface ScreenProps {
  title: string;
  onBack?: () => void;
  /** The first load is under way: only a spinner is shown. */
  loading?: boolean;
  /** A failed load: the message takes the place of the content. */
  error?: string | null;
  onRetry?: () => unknown;
  /** False while a photo is dragged. */
  scrollEnabled?: boolean;
  scrollRef?: Ref<ScrollView>;
  /** The content has a list that scrolls by itself. */
  hasOwnList?: boolean;
  /** The page's main button; it does not scroll with the content. */
  footer?: ReactNode;
  bar?: ReactNode;
  children?: ReactNode;
}

/** The frame of the listing's editors. */
export function ListingScreen({
  loading,
  error,
  onRetry,
  scrollEnabled = true,
  scrollRef,
  hasOwnList = false,
  footer,
  children,
  ...page
}: ScreenProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <SubAppPage logo={escortsIcon} {...page}>
      {loading ? (
        <View style={styles.center} aria-busy>
          <ActivityIndicator color={theme.accent} />
        </View>
      ) : error ? (
        <LoadFailure message={error} onRetry={onRetry} />
      ) : (
        <>
          {hasOwnList ? (
            <View style={[styles.fill, styles.aboveList]}>{children}</View>
          ) : (
            <ScrollView
              ref={scrollRef}
              scrollEnabled={scrollEnabled}
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              style={styles.fill}
              contentContainerStyle={styles.content}
            >
              {children}
            </ScrollView>
          )}
          {footer && <View style={styles.footer}>{footer}</View>}
        </>
      )}
    </SubAppPage>
  );
}

/** A failed load. Some messages ask to pull the page down, which loads anew like the link. */
function LoadFailure({ message, onRetry }: { message: string; onRetry?: () => unknown }) {
  const styles = useStyles();
  const t = useT();
  const [isBusy, setBusy] = useState(false);

  async function retry() {
    setBusy(true);
    await onRetry?.();
    setBusy(false);
  }

  return (
    <ScrollView
      contentContainerStyle={styles.failure}
      refreshControl={onRetry && <PullToRefresh reload={async () => onRetry()} />}
    >
      <SaidText style={styles.error}>{message}</SaidText>
      {onRetry && <TextLink label={t('escorts.try_again')} isBusy={isBusy} onPress={() => void retry()} />}
    </ScrollView>
  );
}

/** The caption over a group of controls. */
export function Label({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return (
    <Text role="heading" style={styles.label}>
      {children}
    </Text>
  );
}

/** The paragraph that opens a page. */
export function Lead({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <Text style={styles.lead}>{children}</Text>;
}

/** A note under a field or a section. */
export function Small({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <Text style={styles.small}>{children}</Text>;
}

export function Panel({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  const styles = useStyles();
  return <View style={[styles.panel, style]}>{children}</View>;
}

interface Option<Value extends string> {
  value: Value;
  label: string;
}

interface SegmentsProps<Value extends string> {
  /** The name of the group for screen readers. */
  label: string;
  options: readonly Option<Value>[];
  value: Value | null | undefined;
  onChange: (value: Value) => void;
}

/** One choice of a few, side by side. */
export function Segments<Value extends string>({ label, options, value, onChange }: SegmentsProps<Value>) {
  const styles = useStyles();
  return (
    <View role="radiogroup" aria-label={label} style={styles.segments}>
      {options.map((option) => (
        <Chip
          key={option.value}
          role="radio"
          label={option.label}
          isChosen={option.value === value}
          onPress={() => onChange(option.value)}
          style={styles.segment}
        />
      ))}
    </View>
  );
}

interface ChipsProps {
  options: readonly Option<string>[];
  selected: readonly string[];
  onToggle: (value: string) => void;
}

/** Any number of choices. They wrap to new lines. */
export function Chips({ options, selected, onToggle }: ChipsProps) {
  const styles = useStyles();
  return (
    <View style={styles.chips}>
      {options.map(({ value, label }) => (
        <Chip
          key={value}
          tone="tinted"
          label={label}
          isChosen={selected.includes(value)}
          onPress={() => onToggle(value)}
        />
      ))}
    </View>
  );
}

interface ToggleRowProps {
  title: string;
  sub: string;
  value: boolean;
  onChange: (value: boolean) => void;
}

export function ToggleRow({ title, sub, value, onChange }: ToggleRowProps) {
  const styles = useStyles();
  return (
    <View style={[styles.panel, styles.toggle]}>
      <View style={styles.fill}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.sub}>{sub}</Text>
      </View>
      <Toggle tone="success" label={title} value={value} onChange={onChange} />
    </View>
  );
}

type ButtonProps = Pick<ActionButtonProps, 'label' | 'onPress' | 'busy' | 'disabled' | 'icon'>;

export const PrimaryButton = (props: ButtonProps) => <ActionButton {...props} />;
export const GhostButton = (props: ButtonProps) => <ActionButton tone="neutral" outlined {...props} />;
export const WarnButton = (props: ButtonProps) => <ActionButton tone="warning" {...props} />;

const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  center: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  failure: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    paddingHorizontal: 32,
    paddingVertical: spacing.lg,
  },
  error: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  content: { gap: 12, paddingHorizontal: spacing.lg, paddingTop: 12, paddingBottom: 40 },
  aboveList: { gap: 12, paddingHorizontal: spacing.lg, paddingTop: 12 },
  footer: { gap: 10, paddingHorizontal: spacing.lg, paddingVertical: 12 },
  label: {
    marginTop: 12,
    fontSize: 12,
    lineHeight: 17,
    fontWeight: '700',
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  lead: { fontSize: 15, lineHeight: 22, color: theme.textSecondary },
  small: { fontSize: 13, lineHeight: 19, color: theme.textSecondary },
  panel: {
    gap: 8,
    padding: 14,
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  segments: { flexDirection: 'row', gap: 8 },
  segment: { flex: 1, justifyContent: 'center' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  toggle: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { fontSize: 15, lineHeight: 22, fontWeight: '600', color: theme.textPrimary },
  sub: { fontSize: 13, lineHeight: 19, color: theme.textSecondary },
}));

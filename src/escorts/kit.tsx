import { type ReactNode, type Ref, useState } from 'react';
import { ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { useT } from '#/i18n';
import { ActionButton, type ActionButtonProps } from '#/ui/parts/ActionButton';
import { Chip } from '#/ui/parts/Chip';
import { LoadFailure } from '#/ui/parts/LoadFailure';
import { PullToRefresh } from '#/ui/parts/PullToRefresh';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { Toggle } from '#/ui/parts/Toggle';
import { Waiting } from '#/ui/parts/Waiting';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';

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
  return (
    <SubAppPage logo={escortsIcon} {...page}>
      {loading ? (
        <Waiting />
      ) : error ? (
        <Failure message={error} onRetry={onRetry} />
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

/** A failed load. Some messages ask to pull the page down, which loads anew like the button. */
function Failure({ message, onRetry }: { message: string; onRetry?: () => unknown }) {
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
      <LoadFailure message={message} retryLabel={t('escorts.try_again')} busy={isBusy} onRetry={onRetry && retry} />
    </ScrollView>
  );
}

interface LabelProps {
  /** It begins the page. */
  isFirst?: boolean;
  children: ReactNode;
}

/** The caption over a group of controls. */
export function Label({ isFirst = false, children }: LabelProps) {
  const styles = useStyles();
  return (
    <Text role="heading" style={[styles.label, isFirst && styles.first]}>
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

interface Option<Value> {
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

interface ChipsProps<Value extends string | number> {
  options: readonly Option<Value>[];
  selected: readonly Value[];
  onToggle: (value: Value) => void;
}

/** Any number of choices. They wrap to new lines. */
export function Chips<Value extends string | number>({ options, selected, onToggle }: ChipsProps<Value>) {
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

/** A row of a `RowCard`. */
export function ToggleRow({ title, sub, value, onChange }: ToggleRowProps) {
  const styles = useStyles();
  return (
    <View style={styles.toggle}>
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
  failure: { flexGrow: 1 },
  content: { gap: 12, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: 40 },
  aboveList: { gap: 12, paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  footer: { gap: 10, paddingHorizontal: spacing.lg, paddingVertical: 12 },
  label: {
    marginTop: 12,
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '700',
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  first: { marginTop: 0 },
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  small: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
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
  toggle: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  title: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  sub: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));

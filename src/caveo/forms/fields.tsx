import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { FieldLabel, IconField } from '#/ui/kit';
import { TextArea } from '#/ui/parts/TextArea';
import { useColumn } from '#/ui/parts/useColumn';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';
import { TypeChips } from '../parts/TypeChips';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { typeFigures } from './rules';

export type Tone = 'accent' | 'success';

interface FieldProps {
  label: string;
  required?: boolean;
  /** What it takes, under the label. */
  hint?: string;
  children: ReactNode;
}

export function Field({ label, required = false, hint, children }: FieldProps) {
  const styles = useStyles();
  return (
    <View style={styles.field}>
      <FieldLabel suffix={required ? '*' : undefined}>{label}</FieldLabel>
      {hint && <Text style={styles.hint}>{hint}</Text>}
      {children}
    </View>
  );
}

/** Two fields in one row, or one below the other where they would cut what is written in them. */
export function SideBySide({ children }: { children: [ReactNode, ReactNode] }) {
  const column = useColumn(150);
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 22 }}>
      <View style={column}>{children[0]}</View>
      <View style={column}>{children[1]}</View>
    </View>
  );
}

interface AboutProps {
  label: string;
  type: IdentifierType;
  value: string;
  onChooseType: (type: IdentifierType) => void;
  onChange: (value: string) => void;
  tone: Tone;
}

/** Whom a report is about. */
export function AboutField({ label, type, value, onChooseType, onChange, tone }: AboutProps) {
  const t = useT();
  const option = IDENTIFIER_OPTIONS.find((each) => each.type === type);
  return (
    <Field label={label} required>
      <TypeChips chosen={type} onChoose={onChooseType} tone={tone} />
      {option && (
        <IconField
          icon={option.icon}
          highlight
          placeholder={t(option.placeholder)}
          aria-label={t(option.label)}
          value={value}
          onChangeText={onChange}
          keyboardType={option.keyboardType}
          autoCapitalize="none"
          autoCorrect={false}
        />
      )}
    </Field>
  );
}

interface LineProps {
  label: string;
  required?: boolean;
  icon: IconName;
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
  /** A date or a time: figures with this between them. */
  separator?: '/' | ':';
}

/** One line to type: a place, a date or a time. */
export function LineField({ label, required, icon, placeholder, value, onChange, separator }: LineProps) {
  return (
    <Field label={label} required={required}>
      <IconField
        icon={icon}
        placeholder={placeholder}
        aria-label={label}
        value={value}
        onChangeText={(next) => onChange(separator ? typeFigures(separator, value, next) : next)}
        keyboardType={separator ? 'number-pad' : 'default'}
      />
    </Field>
  );
}

interface AccountProps {
  label: string;
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
  /** What is asked of it, under the field. */
  hint?: string;
}

/** What happened, in the member's own words. */
export function AccountField({ label, placeholder, value, onChange, hint }: AccountProps) {
  const styles = useStyles();
  return (
    <Field label={label} required>
      <TextArea aria-label={label} placeholder={placeholder} value={value} onChangeText={onChange} />
      {hint && <Text style={styles.hint}>{hint}</Text>}
    </Field>
  );
}

/** Nobody learns who has filed this. */
export function AnonymityNote({ text, tone }: { text: TextKey; tone: Tone }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={[styles.note, { borderLeftColor: theme[tone] }]}>
      <Ionicons name="lock-closed" size={16} color={theme[tone]} />
      <Text style={styles.noteText}>{t(text)}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { gap: spacing.sm },
  hint: { fontSize: 13, lineHeight: 19, color: theme.textMuted },
  note: {
    flexDirection: 'row',
    gap: 12,
    padding: 14,
    borderLeftWidth: 3,
    borderRadius: radius.sm,
    backgroundColor: theme.surface,
  },
  noteText: { flex: 1, fontSize: 14, lineHeight: 21, color: theme.textSecondary },
}));

import Ionicons from '@expo/vector-icons/Ionicons';
import { type ReactNode, type RefObject, useContext, useEffect, useRef } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { IconField } from '#/ui/kit';
import { Field } from '#/ui/parts/Field';
import { TextArea } from '#/ui/parts/TextArea';
import { useColumn } from '#/ui/parts/useColumn';
import { enteredNumber } from '#/ui/phoneNumbers';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';
import { TypeChips } from '../parts/TypeChips';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { FormState } from './FormState';
import { type FieldName, typeFigures } from './rules';

export type Tone = 'accent' | 'success';

interface FieldProps {
  name: FieldName;
  label: string;
  required?: boolean;
  /** What it takes, under the label. */
  hint?: string;
  /** What takes the keyboard when the form leads back to this field. */
  input?: RefObject<TextInput | null>;
  children: ReactNode;
}

/** One question of a form, with what is wrong with its answer. */
export function FlagField({ name, input, ...rest }: FieldProps) {
  const { problem, scrollTo } = useContext(FormState);
  const mine = problem?.field === name ? problem : null;
  const box = useRef<View>(null);
  useEffect(() => {
    if (!mine || !box.current) return;
    input?.current?.focus();
    scrollTo(box.current);
  }, [mine]);
  return (
    <View ref={box}>
      <Field error={mine?.text} {...rest} />
    </View>
  );
}

/** What an input shows of the form's state. */
function useInputState(name: FieldName) {
  const { problem, isLocked } = useContext(FormState);
  return { isWrong: problem?.field === name, readOnly: isLocked };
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
  const input = useRef<TextInput>(null);
  const state = useInputState('value');
  const option = IDENTIFIER_OPTIONS.find((each) => each.type === type);
  return (
    <FlagField name="value" label={label} required input={input}>
      <TypeChips chosen={type} onChoose={onChooseType} tone={tone} />
      {option && (
        <IconField
          ref={input}
          icon={option.icon}
          highlight
          {...state}
          placeholder={t(option.placeholder)}
          aria-label={t(option.label)}
          value={value}
          onChangeText={(text) => onChange(type === 'phone' ? enteredNumber(text) : text)}
          keyboardType={option.keyboardType}
          autoCapitalize="none"
          autoCorrect={false}
        />
      )}
    </FlagField>
  );
}

interface LineProps {
  name: FieldName;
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
export function LineField({ name, label, required, icon, placeholder, value, onChange, separator }: LineProps) {
  const input = useRef<TextInput>(null);
  return (
    <FlagField name={name} label={label} required={required} input={input}>
      <IconField
        ref={input}
        {...useInputState(name)}
        icon={icon}
        placeholder={placeholder}
        aria-label={label}
        value={value}
        onChangeText={(next) => onChange(separator ? typeFigures(separator, value, next) : next)}
        keyboardType={separator ? 'number-pad' : 'default'}
      />
    </FlagField>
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

/** The report's free text. */
export function AccountField({ label, placeholder, value, onChange, hint }: AccountProps) {
  const styles = useStyles();
  const input = useRef<TextInput>(null);
  const state = useInputState('details');
  return (
    <FlagField name="details" label={label} required input={input}>
      <TextArea
        ref={input}
        {...state}
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onChangeText={onChange}
      />
      {hint && <Text style={styles.hint}>{hint}</Text>}
    </FlagField>
  );
}

/** Says that reports are anonymous. */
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
  hint: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  note: {
    flexDirection: 'row',
    gap: 12,
    padding: 14,
    borderLeftWidth: 3,
    borderRadius: radius.sm,
    backgroundColor: theme.surface,
  },
  noteText: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));

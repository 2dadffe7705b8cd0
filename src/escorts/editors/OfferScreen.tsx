import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { useLoaded } from '#/ui/loading';
import { ActionButton } from '#/ui/parts/ActionButton';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { getVocabulary } from '../client';
import { Chips, Label } from '../kit';
import { ATTRIBUTE_KINDS, type AttributeKind, type EscortsListing, valuesOf, withKind } from '../listing/listing';
import { useEdits } from '../useEdits';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';

/** By kind: what was added on the page. */
interface Edits extends Record<AttributeKind, readonly string[]> {
  removed: Partial<Record<AttributeKind, readonly string[]>>;
  /** Lines that are being typed. */
  nextDo: string;
  nextDont: string;
}

/** The vocabulary's options, then the chosen values that it lacks. */
const withOwn = (offered: readonly { value: string; label: string }[], own: readonly string[]) => [
  ...offered,
  ...own.filter((value) => !offered.some((option) => option.value === value)).map(asOption),
];
const asOption = (value: string) => ({ value, label: value });

/** Edits whom the provider sees, her services and languages, and the lines of what she does and does not do. */
export function EscortsOfferScreen() {
  const t = useT();
  const editor = useListing('offer');
  const vocabulary = useLoaded(getVocabulary);
  const { edits, edit, choose, taken } = useEdits<Edits>('offer.lists');
  const { sees = [], services = [], languages = [] } = vocabulary.value ?? {};
  const listOf = (listing: EscortsListing, kind: AttributeKind) =>
    [...new Set([...valuesOf(listing, kind), ...(edits[kind] ?? [])])].filter(
      (value) => !edits.removed?.[kind]?.includes(value),
    );

  function change(kind: AttributeKind, value: string, isThere: boolean) {
    const added = (edits[kind] ?? []).filter((other) => other !== value);
    const removed = (edits.removed?.[kind] ?? []).filter((other) => other !== value);
    const keep = kind === 'do' || kind === 'dont' ? edit : choose;
    keep({ [kind]: isThere ? [...added, value] : added });
    choose({ removed: { ...edits.removed, [kind]: isThere ? removed : [...removed, value] } });
  }

  /** A line that was typed and not added yet stays in its field. */
  async function save() {
    const { nextDo, nextDont, ...lists } = edits;
    const replaceLists = (listing: EscortsListing) =>
      ATTRIBUTE_KINDS.reduce((next, kind) => withKind(next, kind, listOf(listing, kind)), listing);
    if (await editor.save(replaceLists)) taken(lists);
  }

  const chips = (kind: AttributeKind, offered: { value: string; label: string }[]) => {
    const chosen = listOf(editor.fields, kind);
    return (
      <Chips
        options={withOwn(offered, chosen)}
        selected={chosen}
        onToggle={(value) => change(kind, value, !chosen.includes(value))}
      />
    );
  };

  return (
    <EditorScreen title="escortsListing.offer_title" editor={editor} also={vocabulary} onSave={() => void save()}>
      <Label isFirst>{t('escortsListing.who_you_see')}</Label>
      {chips('sees', sees.map(asOption))}
      <Label>{t('escortsListing.services')}</Label>
      {chips('service', services.map(asOption))}
      <Label>{t('escortsListing.languages')}</Label>
      {chips(
        'language',
        languages.map(({ code, name }) => ({ value: code, label: name })),
      )}
      <Label>{t('escortsListing.i_do')}</Label>
      <Lines
        kind="do"
        lines={listOf(editor.fields, 'do')}
        onChange={change}
        next={edits.nextDo}
        onType={(nextDo) => edit({ nextDo })}
      />
      <Label>{t('escortsListing.i_do_not')}</Label>
      <Lines
        kind="dont"
        lines={listOf(editor.fields, 'dont')}
        onChange={change}
        next={edits.nextDont}
        onType={(nextDont) => edit({ nextDont })}
      />
    </EditorScreen>
  );
}

interface LinesProps {
  kind: 'do' | 'dont';
  lines: readonly string[];
  onChange(kind: 'do' | 'dont', line: string, isThere: boolean): void;
  /** The line that is being typed. */
  next?: string;
  onType(text: string): void;
}

/** A list of free texts, with a field for the next one. */
function Lines({ kind, lines, onChange, next = '', onType }: LinesProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const prompt = t(`escortsListing.add_${kind}`);

  function add() {
    const line = next.trim();
    if (line && !lines.includes(line)) onChange(kind, line, true);
    onType('');
  }

  return (
    <View style={styles.lines}>
      {lines.map((line) => (
        <View key={line} style={[styles.line, kind === 'dont' && styles.refused]}>
          <Text style={styles.text}>{line}</Text>
          <Pressable
            role="button"
            aria-label={t('escortsListing.remove_line', { line })}
            onPress={() => onChange(kind, line, false)}
            style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
          >
            <Ionicons name="close" size={20} color={theme.textSecondary} />
          </Pressable>
        </View>
      ))}
      <View style={styles.next}>
        <View style={styles.field}>
          <AppTextInput
            aria-label={prompt}
            placeholder={prompt}
            value={next}
            onChangeText={onType}
            onSubmitEditing={add}
            submitBehavior="submit"
            maxLength={80}
          />
        </View>
        <ActionButton
          outlined
          label={t('escortsListing.add')}
          onPress={add}
          disabled={next.trim() === ''}
          style={styles.add}
        />
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  lines: { gap: spacing.sm },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 14,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  refused: { borderLeftWidth: 3, borderLeftColor: theme.accent },
  text: { flex: 1, paddingVertical: 10, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  next: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  field: { flex: 1 },
  add: { minHeight: 48 },
  remove: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
}));

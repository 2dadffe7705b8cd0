import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { useLoaded } from '#/ui/loading';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';
import { getVocabulary } from '../client';
import { Chips, GhostButton, Label } from '../kit';
import { ATTRIBUTE_KINDS, type AttributeKind, type EscortsListing, valuesOf, withKind } from '../listing/listing';
import { useEdits } from '../useEdits';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';

type Lists = Record<AttributeKind, readonly string[]>;

/** The words on offer, then her own that are not among them. */
const withOwn = (offered: readonly { value: string; label: string }[], own: readonly string[]) => [
  ...offered,
  ...own.filter((value) => !offered.some((option) => option.value === value)).map(asOption),
];
const asOption = (value: string) => ({ value, label: value });

/** Whom she sees, what she does and does not do, and in which languages. */
export function EscortsOfferScreen() {
  const t = useT();
  const editor = useListing('offer');
  const vocabulary = useLoaded(getVocabulary);
  const { edits, edit, taken } = useEdits<Lists>('offer.lists');
  const { sees = [], services = [], languages = [] } = vocabulary.value ?? {};
  const listOf = (kind: AttributeKind) => edits[kind] ?? valuesOf(editor.fields, kind);
  const change = (kind: AttributeKind, values: readonly string[]) => edit({ [kind]: values });

  async function save() {
    const replaceLists = (listing: EscortsListing) =>
      ATTRIBUTE_KINDS.reduce((next, kind) => withKind(next, kind, edits[kind] ?? valuesOf(listing, kind)), listing);
    if (await editor.save(replaceLists)) taken(edits);
  }

  const chips = (kind: AttributeKind, offered: { value: string; label: string }[]) => {
    const chosen = listOf(kind);
    return (
      <Chips
        options={withOwn(offered, chosen)}
        selected={chosen}
        onToggle={(value) =>
          change(kind, chosen.includes(value) ? chosen.filter((other) => other !== value) : [...chosen, value])
        }
      />
    );
  };

  return (
    <EditorScreen title="escortsListing.offer_title" editor={editor} also={vocabulary} onSave={() => void save()}>
      <Label>{t('escortsListing.who_you_see')}</Label>
      {chips('sees', sees.map(asOption))}
      <Label>{t('escortsListing.services')}</Label>
      {chips('service', services.map(asOption))}
      <Label>{t('escortsListing.languages')}</Label>
      {chips(
        'language',
        languages.map(({ code, name }) => ({ value: code, label: name })),
      )}
      <Label>{t('escortsListing.i_do')}</Label>
      <Lines kind="do" lines={listOf('do')} onChange={(lines) => change('do', lines)} />
      <Label>{t('escortsListing.i_do_not')}</Label>
      <Lines kind="dont" lines={listOf('dont')} onChange={(lines) => change('dont', lines)} />
    </EditorScreen>
  );
}

interface LinesProps {
  kind: 'do' | 'dont';
  lines: readonly string[];
  onChange(lines: readonly string[]): void;
}

/** A list of free lines, with a field for the next one. */
function Lines({ kind, lines, onChange }: LinesProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { edits, edit } = useEdits<{ text: string }>(`offer.${kind}`);
  const { text = '' } = edits;
  const prompt = t(`escortsListing.add_${kind}`);

  function add() {
    const line = text.trim();
    if (!line) return;
    if (!lines.includes(line)) onChange([...lines, line]);
    edit({ text: '' });
  }

  return (
    <View style={styles.lines}>
      {lines.map((line) => (
        <View key={line} style={[styles.line, kind === 'dont' && styles.refused]}>
          <Text style={styles.text}>{line}</Text>
          <Pressable
            role="button"
            aria-label={t('escortsListing.remove_line', { line })}
            onPress={() => onChange(lines.filter((other) => other !== line))}
            style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
          >
            <Ionicons name="close" size={20} color={theme.textSecondary} />
          </Pressable>
        </View>
      ))}
      <AppTextInput
        aria-label={prompt}
        placeholder={prompt}
        value={text}
        onChangeText={(next) => edit({ text: next })}
        onSubmitEditing={add}
        submitBehavior="submit"
        maxLength={80}
      />
      <GhostButton label={t('escortsListing.add')} onPress={add} disabled={text.trim() === ''} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  lines: { gap: spacing.sm },
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 14,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  refused: { borderLeftWidth: 3, borderColor: theme.accent },
  text: { flex: 1, paddingVertical: 10, fontSize: 15, lineHeight: 22, color: theme.textPrimary },
  remove: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
}));

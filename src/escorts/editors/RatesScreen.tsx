import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, Text, useWindowDimensions, View } from 'react-native';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { GhostButton, Label, Segments, Small } from '../kit';
import { usableRates } from '../listing/listing';
import { useEdits } from '../useEdits';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';
import {
  isBegun,
  newRow,
  type RateRow,
  type RateTable,
  ratesOf,
  SYMBOLS,
  tableOf,
  unreadablePrices,
  withChanged,
} from './rates';

const CURRENCY_OPTIONS = [
  { value: 'GBP', label: 'GBP £' },
  { value: 'EUR', label: 'EUR' },
  { value: 'USD', label: 'USD' },
];

/** Below this width, measured in letters of the usual size, a column would cut its price: 1400 would read as 140. */
const NARROWEST_TABLE = 340;

/** `rows` are those that were typed into. */
interface Edits extends RateTable {
  removed: readonly number[];
}

/** Edits the rates: a row for each length of a booking. */
export function EscortsRatesScreen() {
  const t = useT();
  const styles = useStyles();
  const editor = useListing('rates');
  const { edits, edit, choose, taken } = useEdits<Edits>('rates.table');
  const stored = tableOf(editor.fields.rates);
  const { rows: typed = [], removed = [] } = edits;
  const currency = edits.currency ?? stored.currency;
  const all = withChanged(stored.rows, typed);
  const rows = all.filter(({ key }) => !removed.includes(key));
  /** The last save was refused: the prices that name no amount are marked until they are mended. */
  const [wasRefused, setRefused] = useState(false);
  const [added, setAdded] = useState<number | null>(null);
  const { width, fontScale } = useWindowDimensions();
  const isTable = width / fontScale >= NARROWEST_TABLE;

  /** With the currency that it stands in: after the app lock it must not read as another one. */
  const change = (row: RateRow) => edit({ rows: withChanged(typed, [row]), currency });

  function addRow() {
    const row = newRow([...all.map(({ key }) => key), ...removed]);
    change(row);
    setAdded(row.key);
  }

  function removeRow(row: RateRow) {
    if (typed.includes(row)) edit({ rows: typed.filter((other) => other !== row) });
    choose({ removed: [...removed, row.key] });
  }

  async function save() {
    const isRefused = rows.some((row) => unreadablePrices(row).length > 0);
    setRefused(isRefused);
    if (isRefused) return showToast('Not saved. Write each price as one amount, such as 150.');
    const rates = usableRates(ratesOf({ rows, currency }));
    const isWhole = rates.length === rows.filter(isBegun).length;
    const said = isWhole ? 'Saved.' : 'Saved, without the rows that lack a length or a price.';
    if (await editor.save((listing) => ({ ...listing, rates }), said)) taken(edits);
  }

  return (
    <EditorScreen title="escortsListing.rates_title" editor={editor} onSave={() => void save()}>
      {isTable && rows.length > 0 && (
        <View style={styles.row} aria-hidden>
          <Text style={[styles.caption, styles.length]}>{t('escortsListing.length')}</Text>
          <Text style={[styles.caption, styles.amount]}>{t('escortsListing.incall')}</Text>
          <Text style={[styles.caption, styles.amount]}>{t('escortsListing.outcall')}</Text>
          <View style={styles.overRemove} />
        </View>
      )}
      {rows.map((row) => (
        <Row
          key={row.key}
          row={row}
          isTable={isTable}
          symbol={SYMBOLS[currency] ?? ''}
          isNew={row.key === added}
          faults={wasRefused ? unreadablePrices(row) : []}
          onChange={(changes) => change({ ...row, ...changes })}
          onRemove={() => removeRow(row)}
        />
      ))}
      <GhostButton icon="add" label={t('escortsListing.add_row')} onPress={addRow} />
      <Label>{t('escortsListing.currency')}</Label>
      <Segments
        label={t('escortsListing.currency')}
        options={CURRENCY_OPTIONS}
        value={currency}
        onChange={(next) => {
          choose({ currency: next });
          if (typed.length > 0) edit({ currency: next });
        }}
      />
      <Small>{t('escortsListing.paid_directly')}</Small>
    </EditorScreen>
  );
}

interface RowProps {
  row: RateRow;
  /** All fields stand side by side under common captions; otherwise the prices have their own, on a second line. */
  isTable: boolean;
  symbol: string;
  /** It was just added: its length is what comes next. */
  isNew: boolean;
  /** The fields to mark as wrong. */
  faults: ReturnType<typeof unreadablePrices>;
  onChange(changes: Partial<RateRow>): void;
  onRemove(): void;
}

function Row({ row, isTable, symbol, isNew, faults, onChange, onRemove }: RowProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const prices = (['incall', 'outcall'] as const).map((place) => (
    <View key={place} style={styles.amount}>
      {!isTable && (
        <Text aria-hidden style={styles.caption}>
          {t(`escortsListing.${place}`)}
        </Text>
      )}
      <View style={styles.price}>
        <Text style={styles.symbol}>{symbol}</Text>
        <AppTextInput
          aria-label={t(`escortsListing.${place}`)}
          inputMode="decimal"
          value={row[place]}
          onChangeText={(text) => onChange({ [place]: text })}
          maxLength={10}
          style={[styles.field, styles.figures, faults.includes(place) && styles.wrong]}
        />
      </View>
    </View>
  ));
  const line = (
    <View style={styles.row}>
      <View style={styles.length}>
        <AppTextInput
          aria-label={t('escortsListing.length')}
          placeholder={t('escortsListing.length_placeholder')}
          value={row.label}
          onChangeText={(label) => onChange({ label })}
          maxLength={80}
          autoFocus={isNew}
          style={styles.field}
        />
      </View>
      {isTable && prices}
      <Pressable
        role="button"
        aria-label={t('escortsListing.remove_row')}
        onPress={onRemove}
        hitSlop={8}
        style={({ pressed }) => [styles.remove, pressed && styles.pressed]}
      >
        <Ionicons name="close" size={20} color={theme.textSecondary} />
      </Pressable>
    </View>
  );
  if (isTable) return line;
  return (
    <View style={styles.lines}>
      {line}
      <View style={styles.row}>{prices}</View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  caption: {
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '700',
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  length: { flex: 1.5 },
  amount: { flex: 1, gap: 2 },
  lines: { gap: 6, paddingBottom: 12 },
  field: { paddingHorizontal: 8 },
  price: { justifyContent: 'center' },
  figures: { paddingLeft: 20, paddingRight: 4, fontVariant: ['tabular-nums'] },
  wrong: { borderColor: theme.danger },
  symbol: { position: 'absolute', left: 8, zIndex: 1, ...typography.body, color: theme.textSecondary },
  overRemove: { width: 32 },
  remove: { width: 32, height: 48, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
}));

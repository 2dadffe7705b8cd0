import Ionicons from '@expo/vector-icons/Ionicons';
import { useRef, useState } from 'react';
import { type FlatList, Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { useLoaded } from '#/ui/loading';
import { LongList } from '#/ui/parts/LongList';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { type District, getDistricts } from '../client';
import { Small } from '../kit';
import { useListing } from '../useListing';
import { EditorScreen } from './EditorScreen';

/** The districts whose code, name or city holds the text. */
function findDistricts(districts: readonly District[], search: string) {
  const wanted = search.trim().toLowerCase();
  return districts
    .filter(({ code, label, city }) => [code, label, city].some((text) => text?.toLowerCase().includes(wanted)))
    .map((district) => ({ ...district, id: district.code }));
}

/** Edits the postcode district of the listing. An address is never asked for. */
export function EscortsDistrictScreen() {
  const t = useT();
  const styles = useStyles();
  const editor = useListing('district');
  const districts = useLoaded(getDistricts);
  const [search, setSearch] = useState('');
  const list = useRef<FlatList>(null);
  const { fields, choose, save } = editor;
  const all = districts.value ?? [];
  const found = findDistricts(all, search);
  const [city, ...otherCities] = new Set(all.map((district) => district.city));
  const isOneCity = otherCities.length === 0;
  const nameOf = (district: District) => [district.label, !isOneCity && district.city].filter(Boolean).join(', ');
  const chosen = fields.postcodeDistrict;
  const safety = <Small>{t('escortsListing.district_safety')}</Small>;
  const chosenDistrict = all.find(({ code }) => code === chosen);

  return (
    <EditorScreen
      title="escortsListing.district_title"
      editor={editor}
      also={districts}
      saveLabel="escortsListing.save_district"
      canSave={chosen !== null}
      onSave={() => void save()}
      hasOwnList
      summary={
        chosen && (
          <Text style={styles.summary}>
            <Text style={styles.code}>{chosen}</Text>
            {chosenDistrict && `  ${nameOf(chosenDistrict)}`}
          </Text>
        )
      }
    >
      <AppTextInput
        aria-label={t('escortsListing.search_districts')}
        placeholder={
          city && isOneCity ? t('escortsListing.search_city_districts', { city }) : t('escortsListing.search_districts')
        }
        value={search}
        onChangeText={(text) => {
          setSearch(text);
          list.current?.scrollToOffset({ offset: 0, animated: false });
        }}
      />
      <View role="radiogroup" aria-label={t('escortsListing.district_title')} style={styles.list}>
        <LongList
          ref={list}
          items={found}
          renderItem={(district) => (
            <DistrictRow
              code={district.code}
              name={nameOf(district)}
              isChosen={district.code === chosen}
              onChoose={(postcodeDistrict) => choose({ postcodeDistrict })}
            />
          )}
          initialNumToRender={12}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          // With the keyboard up there is little room above the results.
          ListHeaderComponent={search ? null : safety}
          ListFooterComponent={search ? safety : null}
          ListEmptyComponent={<Small>{t('escortsListing.no_district_match')}</Small>}
          contentContainerStyle={styles.rows}
        />
      </View>
    </EditorScreen>
  );
}

interface RowProps {
  code: string;
  name: string;
  isChosen: boolean;
  onChoose(code: string): void;
}

function DistrictRow({ code, name, isChosen, onChoose }: RowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      onPress={() => onChoose(code)}
      style={({ pressed }) => [styles.row, isChosen && styles.chosen, pressed && styles.pressed]}
    >
      <Text style={styles.code}>{code}</Text>
      <Text style={styles.name}>{name}</Text>
      {isChosen && <Ionicons name="checkmark" size={20} color={theme.success} />}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  list: { flex: 1 },
  rows: { gap: spacing.sm, paddingBottom: spacing.md },
  summary: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  chosen: { borderColor: theme.success },
  pressed: { opacity: 0.7 },
  code: { minWidth: 44, ...typography.body, lineHeight: 22, fontWeight: '700', color: theme.textPrimary },
  name: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));

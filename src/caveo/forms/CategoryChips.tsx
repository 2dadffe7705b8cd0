import { View } from 'react-native';
import { useT } from '#/i18n';
import { Chip } from '#/ui/parts/Chip';
import { useColumn } from '#/ui/parts/useColumn';
import { categoryShortLabel, type FlagCategory } from '../vocabulary';
import type { Tone } from './fields';

interface Props {
  options: readonly FlagCategory[];
  chosen: readonly string[];
  onPress: (slug: string) => void;
  tone: Tone;
  /** No further one can be chosen. */
  isFull?: boolean;
}

/** The categories of a flag, two in a row. */
export function CategoryChips({ options, chosen, onPress, tone, isFull = false }: Props) {
  const t = useT();
  const column = useColumn(130);
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
      {options.map(({ slug, icon }) => (
        <Chip
          key={slug}
          icon={icon}
          label={categoryShortLabel(slug, t)}
          isChosen={chosen.includes(slug)}
          disabled={isFull && !chosen.includes(slug)}
          onPress={() => onPress(slug)}
          tone={tone}
          style={[column, { paddingHorizontal: 8 }]}
        />
      ))}
    </View>
  );
}

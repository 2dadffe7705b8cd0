import { View } from 'react-native';
import { useT } from '#/i18n';
import { Chip } from '#/ui/parts/Chip';
import { useColumn } from '#/ui/parts/useColumn';
import { spacing } from '#/ui/theme';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';

interface Props {
  chosen: IdentifierType;
  onChoose: (type: IdentifierType) => void;
  tone?: 'accent' | 'success';
}

/** Phone, username or email: what a search or a report is about. */
export function TypeChips({ chosen, onChoose, tone }: Props) {
  const t = useT();
  const column = useColumn(78);
  return (
    <View role="radiogroup" style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
      {IDENTIFIER_OPTIONS.map(({ type, label }) => (
        <Chip
          key={type}
          role="radio"
          label={t(label)}
          isChosen={type === chosen}
          onPress={() => onChoose(type)}
          tone={tone}
          style={[column, { paddingHorizontal: spacing.xs }]}
        />
      ))}
    </View>
  );
}

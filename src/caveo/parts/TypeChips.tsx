import { View } from 'react-native';
import { useT } from '#/i18n';
import { spacing } from '#/ui/theme';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { Chip } from './Chip';

interface Props {
  chosen: IdentifierType;
  onChoose: (type: IdentifierType) => void;
  tone?: 'accent' | 'success';
}

/** Phone, username or email: what a search or a report is about. */
export function TypeChips({ chosen, onChoose, tone }: Props) {
  const t = useT();
  return (
    <View role="radiogroup" style={{ flexDirection: 'row', gap: spacing.sm }}>
      {IDENTIFIER_OPTIONS.map(({ type, label }) => (
        <Chip
          key={type}
          role="radio"
          label={t(label)}
          isChosen={type === chosen}
          onPress={() => onChoose(type)}
          tone={tone}
          style={{ flex: 1, paddingHorizontal: spacing.xs }}
        />
      ))}
    </View>
  );
}

import { Text } from 'react-native';
import { ScreenContainer, ScreenHeader } from './frame';
import { useTheme } from './theme';

/** A page that shows only its name, for a screen that is not built yet. */
export function plainPage(name: string) {
  return function PlainPage() {
    const { theme } = useTheme();
    return (
      <ScreenContainer>
        <ScreenHeader title={name} />
        <Text style={{ padding: 24, textAlign: 'center', color: theme.textMuted }}>{name}</Text>
      </ScreenContainer>
    );
  };
}

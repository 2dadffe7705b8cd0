import { Text } from 'react-native';
import { ScreenContainer, ScreenHeader } from './frame';
import { useTheme } from './theme';

/** A page that says its name: it holds the place of a screen until that is built. */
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

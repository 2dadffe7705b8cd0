import { TextInput, View } from 'react-native';
import { typography } from '#/ui/theme';
import { SearchIcon } from './icons';
import { themedStyles, useTheme } from './ThemeProvider';
import { grid, radius } from './tokens';

interface Props {
  placeholder: string;
  value: string;
  onChange: (text: string) => void;
}

export function SearchField({ placeholder, value, onChange }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.field}>
      <SearchIcon color={theme.muted} size={17} />
      <TextInput
        role="searchbox"
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={theme.muted}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        value={value}
        onChangeText={onChange}
        style={styles.input}
      />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: grid.screenX,
    marginTop: 12,
    paddingHorizontal: 13,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  input: {
    outlineStyle: 'solid',
    outlineWidth: 0,
    flex: 1,
    minWidth: 0,
    paddingVertical: 10,
    ...typography.body,
    color: theme.text,
  },
}));

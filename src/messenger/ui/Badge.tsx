import { Text, View } from 'react-native';
import { themedStyles } from './ThemeProvider';

export function Badge({ count }: { count: number }) {
  const styles = useStyles();
  return (
    <View style={styles.pill}>
      <Text allowFontScaling={false} style={styles.count}>
        {count}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  pill: {
    minWidth: 18,
    height: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  count: { fontSize: 10.5, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.accentInk },
}));

import { Children, type ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { radius, themedStyles } from '#/ui/theme';

interface Props extends Pick<ViewProps, 'role' | 'aria-label'> {
  children: ReactNode;
}

/** Rows that belong together: one card, with a hairline between them. */
export function RowCard({ children, ...rest }: Props) {
  const styles = useStyles();
  return (
    <View {...rest} style={styles.card}>
      {Children.toArray(children).map((row, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: `toArray` has given each row a key of its own.
        <View key={index} style={index > 0 && styles.further}>
          {row}
        </View>
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    overflow: 'hidden',
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  further: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: theme.border },
}));

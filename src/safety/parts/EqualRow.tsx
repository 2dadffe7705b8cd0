import { Children, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';

/** The room that a short word takes in letters of the usual size. */
const CELL = 72;

/** Things of equal width side by side; under large letters one below the other. */
export function EqualRow({ children }: { children: ReactNode }) {
  const { fontScale } = useWindowDimensions();
  return (
    <View style={styles.row}>
      {Children.map(children, (child) => (
        <View style={[styles.cell, { flexBasis: CELL * fontScale }]}>{child}</View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  cell: { flexGrow: 1 },
});

import { type ImageStyle, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { useTheme } from './AppThemeProvider';
import type { AppTheme } from './themes';

type Styles = Record<string, ViewStyle | TextStyle | ImageStyle>;

/** A hook that gives a style table for the current theme; each table is made once for each theme. */
export function themedStyles<Table extends Styles>(build: (theme: AppTheme) => Table & StyleSheet.NamedStyles<Table>) {
  const tables = new Map<AppTheme, Table>();
  return function useStyles(): Table {
    const { theme } = useTheme();
    let table = tables.get(theme);
    if (!table) {
      table = StyleSheet.create(build(theme)) as Table;
      tables.set(theme, table);
    }
    return table;
  };
}

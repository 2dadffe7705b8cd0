import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { type ImageStyle, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { records } from '../core/recordStore';
import { buildTheme, DEFAULT_ACCENT, DEFAULT_MODE, type MessagesTheme } from './theme';

interface ThemeContextValue {
  theme: MessagesTheme;
  mode: string;
  accent: string;
  setMode(mode: string): void;
  setAccent(accent: string): void;
}

interface Look {
  mode: string;
  accent: string;
}

const RECORD = 'theme';

const ThemeContext = createContext<ThemeContextValue | null>(null);

interface Props {
  children: ReactNode;
  mode?: string;
  accent?: string;
}

export function ThemeProvider({ children, mode = DEFAULT_MODE, accent = DEFAULT_ACCENT }: Props) {
  const [look, setLook] = useState<Look>({ mode, accent });
  const [isLoaded, setLoaded] = useState(false);

  useEffect(() => {
    const load = async () => {
      const stored = await records.loadPlain<Partial<Look>>(RECORD);
      if (stored) setLook((now) => ({ mode: stored.mode ?? now.mode, accent: stored.accent ?? now.accent }));
      setLoaded(true);
    };
    inBackground(load());
  }, []);

  const choose = (changes: Partial<Look>) => {
    const next = { ...look, ...changes };
    if (next.mode === look.mode && next.accent === look.accent) return;
    setLook(next);
    // A record that could not be read is not written over.
    if (isLoaded) inBackground(records.savePlain(RECORD, next));
  };

  const value: ThemeContextValue = {
    ...look,
    theme: buildTheme(look.mode, look.accent),
    setMode: (next) => choose({ mode: next }),
    setAccent: (next) => choose({ accent: next }),
  };
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

export function useTheme(): ThemeContextValue {
  const value = useContext(ThemeContext);
  if (!value) throw new Error('useTheme must be used within a ThemeProvider');
  return value;
}

type Styles = Record<string, ViewStyle | TextStyle | ImageStyle>;

/** A hook that gives a style table in the messenger's colours; each table is made once. */
export function themedStyles<Table extends Styles>(
  build: (theme: MessagesTheme) => Table & StyleSheet.NamedStyles<Table>,
) {
  const tables = new Map<string, Table>();
  return function useStyles(): Table {
    const { theme } = useTheme();
    const key = `${theme.mode} ${theme.accentId}`;
    let table = tables.get(key);
    if (!table) {
      table = StyleSheet.create(build(theme)) as Table;
      tables.set(key, table);
    }
    return table;
  };
}

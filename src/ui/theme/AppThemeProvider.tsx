import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { StatusBar, View } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { setWindowColor } from '#/platform/native/appBackground';
import { DEFAULT_BACKGROUND, isBackgroundValidForMode } from './backgrounds';
import { defaultChoice, loadChoice, storeChanges, type ThemeChoice } from './choice';
import { type AppTheme, buildTheme, DEFAULT_MODE, type ThemeMode } from './themes';

export interface ThemeContextValue {
  theme: AppTheme;
  mode: ThemeMode;
  setMode(mode: ThemeMode): void;
  backgroundId: string;
  setBackground(id: string): void;
}

const ThemeContext = createContext<ThemeContextValue>({
  theme: buildTheme(DEFAULT_MODE),
  mode: DEFAULT_MODE,
  setMode: () => {},
  backgroundId: DEFAULT_BACKGROUND,
  setBackground: () => {},
});

export const useTheme = () => useContext(ThemeContext);

/** Draws a whole screen in night colours, whatever the user chose. */
export const NightTheme = ({ children }: { children: ReactNode }) => (
  <NightColors>
    <StatusBar barStyle="light-content" />
    {children}
  </NightColors>
);

/** Draws a part of a screen in night colours, whatever the user chose; only for a while, where that is asked for. */
export function NightColors({ isOn = true, children }: { isOn?: boolean; children: ReactNode }) {
  const value = useTheme();
  return <ThemeContext value={isOn ? { ...value, theme: buildTheme('dark') } : value}>{children}</ThemeContext>;
}

/** Holds its children back until the stored choice is read, so that nothing is drawn in colours about to change. */
export function AppThemeProvider({ children }: { children: ReactNode }) {
  const [choice, setChoice] = useState<ThemeChoice>(defaultChoice);
  const [isLoaded, setLoaded] = useState(false);
  const theme = buildTheme(choice.mode);

  useEffect(() => {
    loadChoice()
      .then(setChoice)
      .catch(ignoreFailure)
      .finally(() => setLoaded(true));
  }, []);

  useEffect(() => setWindowColor(theme.background), [theme.background]);

  if (!isLoaded) return <View style={{ flex: 1, backgroundColor: theme.background }} />;

  const choose = (changes: Partial<ThemeChoice>) => {
    const next = { ...choice, ...changes };
    storeChanges(choice, next);
    setChoice(next);
  };
  const value: ThemeContextValue = {
    theme,
    mode: choice.mode,
    setMode: (mode) =>
      choose({
        mode,
        backgroundId: isBackgroundValidForMode(choice.backgroundId, mode) ? choice.backgroundId : DEFAULT_BACKGROUND,
      }),
    backgroundId: choice.backgroundId,
    setBackground: (backgroundId) => choose({ backgroundId }),
  };
  return <ThemeContext value={value}>{children}</ThemeContext>;
}

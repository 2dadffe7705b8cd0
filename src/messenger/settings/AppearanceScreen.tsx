import { Pressable, StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Screen, ScrollView, SectionLabel } from '../ui/kit';
import { Card, ListItem, Note } from '../ui/kit/rows';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { ACCENT_OPTIONS } from '../ui/theme';
import { radius } from '../ui/tokens';

const MODES = [
  { id: 'dark', label: 'Dark', sub: 'Default' },
  { id: 'light', label: 'Light', sub: undefined },
];

/** No page leads here. There is one palette so far: the choice is kept, and colours the status bar. */
export function AppearanceScreen() {
  const styles = useStyles();
  const { theme, mode, accent, setMode, setAccent } = useTheme();
  const { goBack } = useMessengerStack();
  return (
    <Screen>
      <AppHeader title="Appearance" onBack={goBack} />
      <ScrollView contentContainerStyle={{ paddingBottom: 28 }}>
        <SectionLabel isFirst>Theme</SectionLabel>
        <Card>
          {MODES.map(({ id, label, sub }) => (
            <ListItem
              key={id}
              label={label}
              sub={sub}
              right={mode === id ? <Text style={{ color: theme.accent }}>✓</Text> : <View />}
              onPress={() => setMode(id)}
            />
          ))}
        </Card>
        <SectionLabel>Accent</SectionLabel>
        <View style={styles.swatches}>
          {ACCENT_OPTIONS.map(({ id, label, swatch }) => (
            <Pressable
              key={id}
              role="radio"
              aria-checked={accent === id}
              onPress={() => setAccent(id)}
              style={[styles.swatch, accent === id && { borderColor: theme.accent }]}
            >
              <View style={[styles.dot, { backgroundColor: swatch }]}>
                {accent === id && <Text style={styles.check}>✓</Text>}
              </View>
              <Text style={styles.label}>{label}</Text>
            </Pressable>
          ))}
        </View>
        <Note>One shared identity, your accent, your choice.</Note>
      </ScrollView>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  swatches: { flexDirection: 'row', gap: 10, marginHorizontal: 18, marginTop: 8 },
  swatch: {
    minWidth: 76,
    alignItems: 'center',
    gap: 6,
    padding: 12,
    borderRadius: radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  dot: { width: 30, height: 30, borderRadius: 15, alignItems: 'center', justifyContent: 'center' },
  check: { ...typography.body, color: theme.accentInk },
  label: { ...typography.small, lineHeight: 18, color: theme.text },
}));

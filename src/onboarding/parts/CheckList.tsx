/*
 * Lists lines of text in a card, each with a mark that decides its colour.
 */
import { Text } from 'react-native';
import { Card } from '#/ui/kit';
import { themedStyles, typography, useTheme } from '#/ui/theme';

export interface CheckLine {
  mark: '✓' | '○' | '◷' | '✕';
  /**
   * Also the React key of its line, so no two lines of a list may share a text.
   */
  text: string;
}

/**
 * Gives each mark the name of a theme colour; a new mark needs an entry here.
 */
const COLORS = { '✓': 'success', '○': 'textMuted', '◷': 'warning', '✕': 'danger' } as const;

/** What is done, what is not yet, and what has to be done again. */
export function CheckList({ lines }: { lines: readonly CheckLine[] }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Card style={styles.card}>
      {lines.map(({ mark, text }) => (
        <Text key={text} style={[styles.line, { color: theme[COLORS[mark]] }]}>
          {mark} {text}
        </Text>
      ))}
    </Card>
  );
}

const useStyles = themedStyles(() => ({
  card: { gap: 14 },
  line: { ...typography.body, lineHeight: 21 },
}));

import { Text, View } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CRISIS_RED, GOLD, READ_GREEN } from './documents';
import { inkOf, SERIF } from './look';
import { type CalloutVariant, type CodeBlock, inlinePieces, parse } from './markdown';

const CALLOUT_VARIANTS: Record<CalloutVariant, { color: string; label: string }> = {
  warning: { color: CRISIS_RED, label: 'Warning' },
  tip: { color: GOLD, label: 'Pro tip' },
  rule: { color: READ_GREEN, label: 'Rule' },
};

interface Props {
  body?: string;
  /** Colours the bar of a punch line. */
  accent: string;
}

export function CodeMarkdown({ body, accent }: Props) {
  return parse(body).map((block, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the blocks of one body never change places.
    <Block key={index} block={block} accent={accent} />
  ));
}

function Block({ block, accent }: { block: CodeBlock; accent: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  switch (block.type) {
    case 'h3':
      return (
        <Text role="heading" aria-level={3} style={styles.h3}>
          {block.text}
        </Text>
      );
    case 'label':
      return (
        <Text role="heading" aria-level={4} style={styles.label}>
          {block.text.toUpperCase()}
        </Text>
      );
    case 'callout': {
      const { color, label } = CALLOUT_VARIANTS[block.variant];
      return (
        <View style={[styles.callout, { borderLeftColor: color }]}>
          <Text style={[styles.calloutLabel, { color: inkOf(color, theme) }]}>{label.toUpperCase()}</Text>
          {block.text !== '' && <Inline text={block.text} style={styles.calloutText} />}
        </View>
      );
    }
    case 'punch':
      return (
        <View style={[styles.bar, { borderLeftColor: accent }]}>
          <Inline text={block.text} style={styles.punch} />
        </View>
      );
    case 'punchGold':
      return (
        <View style={[styles.bar, styles.goldGround]}>
          <Inline text={block.text} style={styles.punchGold} />
        </View>
      );
    case 'quote':
      return (
        <View style={[styles.bar, styles.quoteBar]}>
          <Inline text={block.text} style={styles.quote} />
        </View>
      );
    case 'list':
      return (
        <View role="list" style={styles.list}>
          {block.items.map((item, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: nor do the items of one list.
            <View role="listitem" key={index} style={styles.item}>
              <Text style={styles.marker}>{block.ordered ? `${index + 1}.` : '•'}</Text>
              <Inline text={item} style={styles.itemText} />
            </View>
          ))}
        </View>
      );
    case 'aside':
      return <Text style={styles.aside}>{block.text}</Text>;
    case 'p':
      return <Inline text={block.text} style={styles.paragraph} />;
  }
}

function Inline({ text, style }: { text: string; style: object }) {
  const styles = useStyles();
  return (
    <Text style={style}>
      {inlinePieces(text).map((piece, index) =>
        piece.style ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: nor do the pieces of one text.
          <Text key={index} style={styles[piece.style]}>
            {piece.text}
          </Text>
        ) : (
          piece.text
        ),
      )}
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  h3: {
    ...typography.h3,
    fontFamily: SERIF,
    lineHeight: 25,
    marginTop: spacing.lg,
    marginBottom: spacing.sm,
    color: theme.textPrimary,
  },
  label: {
    marginTop: spacing.md,
    marginBottom: spacing.sm,
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '700',
    letterSpacing: 1.4,
    color: inkOf(GOLD, theme),
  },
  callout: {
    marginVertical: spacing.sm,
    marginBottom: spacing.md,
    padding: 14,
    gap: 6,
    borderWidth: 1,
    borderLeftWidth: 4,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  calloutLabel: { fontSize: 10, lineHeight: 14, fontWeight: '700', letterSpacing: 1.4 },
  calloutText: { fontSize: 13.5, lineHeight: 21, fontStyle: 'italic', color: theme.textSecondary },
  bar: {
    marginVertical: spacing.sm,
    marginBottom: spacing.md,
    paddingLeft: 14,
    paddingVertical: 4,
    borderLeftWidth: 3,
  },
  goldGround: {
    paddingVertical: 12,
    paddingRight: 14,
    borderLeftColor: GOLD,
    borderTopRightRadius: radius.sm,
    borderBottomRightRadius: radius.sm,
    backgroundColor: 'rgba(201,162,75,0.06)',
  },
  quoteBar: { borderLeftColor: theme.border },
  punch: { fontFamily: SERIF, fontSize: 15, lineHeight: 24, fontStyle: 'italic', color: theme.textPrimary },
  punchGold: {
    fontFamily: SERIF,
    fontSize: 15,
    lineHeight: 24,
    fontWeight: '700',
    fontStyle: 'italic',
    color: inkOf(GOLD, theme),
  },
  quote: { fontSize: 14, lineHeight: 22, fontStyle: 'italic', color: theme.textSecondary },
  list: { gap: 8, marginBottom: spacing.md },
  item: { flexDirection: 'row', gap: 10 },
  marker: { minWidth: 18, fontSize: 14.5, lineHeight: 24, color: inkOf(GOLD, theme), fontVariant: ['tabular-nums'] },
  itemText: { flex: 1, fontSize: 14.5, lineHeight: 24, color: theme.textSecondary },
  aside: { marginBottom: spacing.md, fontSize: 13.5, lineHeight: 22, fontStyle: 'italic', color: theme.textSecondary },
  paragraph: { marginBottom: spacing.md, fontSize: 14.5, lineHeight: 24, color: theme.textSecondary },
  bold: { fontWeight: '700', color: theme.textPrimary },
  italic: { fontStyle: 'italic' },
}));

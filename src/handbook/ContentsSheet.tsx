/*
 * Lists a document's sections in a sheet of at most 80% height and marks the current one, the ones
 * already read and the crisis cards. It keeps no state: the parent holds the open flag, the
 * current index and the read set, and a tap hands back only the index of the row. Choosing a row
 * does not call onClose, so a parent that wants the sheet gone after a choice has to close it in
 * its own onChoose.
 */
import { Pressable, Text, View } from 'react-native';
import { Sheet } from '#/ui/parts/Sheet';
import { TextLink } from '#/ui/parts/TextLink';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { type CodeDocument, GOLD, READ_GREEN, sectionNumber } from './documents';
import { inkOf } from './look';

interface Props {
  isOpen: boolean;
  doc: CodeDocument;
  current: number;
  /**
   * Holds section indices, not labels, so two sections with the same label keep separate marks.
   */
  read: ReadonlySet<number>;
  onClose(): void;
  onChoose(index: number): void;
}

/** Every section of the document that is being read. */
export function ContentsSheet({ isOpen, doc, current, read, onClose, onChoose }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const title = `${doc.title} · contents`;
  return (
    <Sheet title={title} isOpen={isOpen} onClose={onClose} maxHeight="80%">
      <View style={styles.head}>
        <Text role="heading" aria-level={2} style={styles.title}>
          {title}
        </Text>
        <TextLink label="Close" onPress={onClose} />
      </View>
      <View>
        {doc.sections.map(({ label, isCrisisCard }, index) => {
          // Gives 'crisis', 'read' or false, and false draws nothing. A crisis card keeps the word
          // 'crisis' after it has been read; only its colour changes, because the style below asks
          // read.has(index) again on its own.
          const state = isCrisisCard ? 'crisis' : read.has(index) && 'read';
          return (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: a section is its place in the document.
              key={index}
              role="button"
              aria-current={index === current}
              onPress={() => onChoose(index)}
              style={({ pressed }) => [styles.row, pressed && styles.pressed]}
            >
              <Text style={styles.number}>{sectionNumber(index)}</Text>
              <Text style={[styles.label, index === current && styles.current]} numberOfLines={1}>
                {label}
              </Text>
              {state && (
                <Text style={[styles.state, read.has(index) && { color: inkOf(READ_GREEN, theme) }]}>{state}</Text>
              )}
            </Pressable>
          );
        })}
      </View>
    </Sheet>
  );
}

/**
 * The colour for a read section is missing here because it depends on the row; it is laid over
 * `state` inline.
 */
const useStyles = themedStyles((theme) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { ...typography.bodyBold, flex: 1, color: theme.textPrimary },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48 },
  pressed: { opacity: 0.6 },
  number: { minWidth: 22, fontSize: 14, fontVariant: ['tabular-nums'], color: inkOf(GOLD, theme) },
  label: { ...typography.body, flex: 1, color: theme.textPrimary },
  current: { fontWeight: '600', color: inkOf(GOLD, theme) },
  state: { ...typography.caption, color: theme.textSecondary },
}));

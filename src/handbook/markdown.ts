/**
 * Turns the text of a section into typed blocks, and the text of a block into plain, bold and
 * italic pieces. The parser walks the trimmed lines once: a line that is a block by itself is
 * added at once, list items gather in the open list, and other lines wait in a paragraph until
 * something closes it. Blocks keep their inline markers, which are only resolved when a text is
 * handed to inlinePieces.
 */
export type CalloutVariant = 'warning' | 'tip' | 'rule';

export type CodeBlock =
  | { type: 'h3' | 'label' | 'punchGold' | 'punch' | 'quote' | 'aside' | 'p'; text: string }
  | { type: 'callout'; variant: CalloutVariant; text: string }
  | { type: 'list'; ordered: boolean; items: string[] };

/**
 * The kinds that one line and its text settle. A callout also needs its variant, and the other
 * three are put together in parse from what may be several lines.
 */
type LineType = Exclude<CodeBlock['type'], 'callout' | 'list' | 'aside' | 'p'>;

/** Blocks that take exactly one line. The first pattern that fits decides, so the order counts. */
const LINES: [type: LineType | 'callout', pattern: RegExp][] = [
  ['h3', /^### (.*)$/],
  ['label', /^#### (.*)$/],
  ['callout', /^> \[!(warning|tip|rule)\](.*)$/i],
  ['punchGold', /^>\s*\*\*(.+)\*\*$/],
  ['punch', /^>\s*\*(.+)\*$/],
  ['quote', /^> (.*)$/],
];
/**
 * The space after the marker is required: it keeps a line that begins with a bold or italic phrase
 * from becoming an item.
 */
const BULLET = /^[-*]\s+(.*)$/;
const NUMBERED = /^[0-9]+\.\s+(.*)$/;
/** Wholly between single asterisks, at least two characters. */
const ASIDE = /^\*([^*].*[^*])\*$/;

/** Cuts a section's body into blocks. The dialect knows no links, images, tables, code or nested lists. */
export function parse(body = ''): CodeBlock[] {
  const blocks: CodeBlock[] = [];
  let paragraph: string[] = [];
  let list: (CodeBlock & { type: 'list' }) | null = null;

  // Ends whatever is open. A paragraph is only added here, while a list has been among the blocks
  // since its first item and is merely let go.
  const close = () => {
    const text = paragraph.join(' ').trim();
    // Text with a bold marker stays a paragraph, because its outer stars may belong to different
    // phrases.
    const aside = text.includes('**') ? undefined : ASIDE.exec(text)?.[1];
    if (text) blocks.push(aside === undefined ? { type: 'p', text } : { type: 'aside', text: aside });
    paragraph = [];
    list = null;
  };

  const addItem = (ordered: boolean, text: string) => {
    // With no open list the left side is undefined, so the first item starts one, as does a change
    // between bullets and numbers. The call to close comes first: it adds the paragraph before the
    // list, and would reset a list set earlier.
    if (list?.ordered !== ordered) {
      close();
      list = { type: 'list', ordered, items: [] };
      blocks.push(list);
    }
    list.items.push(text.trim());
  };

  for (const line of body
    .replaceAll('\r\n', '\n')
    .split('\n')
    .map((each) => each.trim())) {
    const block = lineBlock(line);
    const bullet = block ? null : BULLET.exec(line);
    const numbered = block ? null : NUMBERED.exec(line);
    if (!line) close();
    else if (block) {
      close();
      blocks.push(block);
    } else if (bullet || numbered) {
      addItem(numbered !== null, (bullet ?? numbered)?.[1] ?? '');
    } else {
      // Only an open list is closed here. Closing every time would make each line of a paragraph a
      // block of its own.
      if (list) close();
      paragraph.push(line);
    }
  }
  // The last paragraph may have no blank line after it and would be lost without this.
  close();
  return blocks;
}

function lineBlock(line: string): CodeBlock | null {
  for (const [type, pattern] of LINES) {
    const match = pattern.exec(line);
    if (!match) continue;
    const [, first = '', rest = ''] = match;
    if (type === 'callout') {
      // The pattern ignores case, so "[!wArNiNg]" arrives here and has to become "warning" to fit
      // the type.
      return { type, variant: first.toLowerCase() as CalloutVariant, text: rest.trim() };
    }
    return { type, text: first.trim() };
  }
  return null;
}

interface InlinePiece {
  text: string;
  style?: 'bold' | 'italic';
}

/** Bold and italic phrases. They do not nest, and a marker without its partner stays as it stands. */
export function inlinePieces(text: string): InlinePiece[] {
  const pieces: InlinePiece[] = [];
  let end = 0;
  // For "a **b c** d" the phrase is found at 2 and is 7 long: "a " goes in before it, end becomes
  // 9, and " d" is the rest.
  for (const { 0: phrase, index } of text.matchAll(/\*\*[^*]+\*\*|\*[^*]+\*/g)) {
    if (index > end) pieces.push({ text: text.slice(end, index) });
    const isBold = phrase.startsWith('**');
    pieces.push({ text: phrase.slice(isBold ? 2 : 1, isBold ? -2 : -1), style: isBold ? 'bold' : 'italic' });
    end = index + phrase.length;
  }
  if (end < text.length) pieces.push({ text: text.slice(end) });
  return pieces;
}

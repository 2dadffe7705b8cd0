/*
 * The tests compare what the parser makes of small bodies with whole block lists, then check how
 * phrases within a text are split and styled. The last test sends the section bodies of the
 * handbook documents through both steps and looks at the result as a whole, so a change to the
 * dialect has to satisfy real texts as well as the small cases.
 */
import { DOCUMENTS } from '../../standin/handbook/index.ts';
import { type CodeBlock, inlinePieces, parse } from './markdown';

const p = (text: string): CodeBlock => ({ type: 'p', text });
const list = (ordered: boolean, ...items: string[]): CodeBlock => ({ type: 'list', ordered, items });

// A marker needs something after it. Lines are trimmed first, so a bare ">", "-" or "1." has lost
// the space its pattern asks for and ends up as paragraph text.
it.each<[string, CodeBlock[]]>([
  ['', []],
  ['# One hash\n## Two', [p('# One hash ## Two')]],
  ['###  A heading \ntext', [{ type: 'h3', text: 'A heading' }, p('text')]],
  ['#### small capitals', [{ type: 'label', text: 'small capitals' }]],
  ['> [!wArNiNg]   Take care.  ', [{ type: 'callout', variant: 'warning', text: 'Take care.' }]],
  [
    '> [!TIP]\n> more',
    [
      { type: 'callout', variant: 'tip', text: '' },
      { type: 'quote', text: 'more' },
    ],
  ],
  ['> [!NOTE] No such box', [{ type: 'quote', text: '[!NOTE] No such box' }]],
  ['>**All of it**', [{ type: 'punchGold', text: 'All of it' }]],
  ['> *All of it*', [{ type: 'punch', text: 'All of it' }]],
  ['> **One** word', [{ type: 'quote', text: '**One** word' }]],
  ['>\n>no blank', [p('> >no blank')]],
  [
    '> one\n> two',
    [
      { type: 'quote', text: 'one' },
      { type: 'quote', text: 'two' },
    ],
  ],
  ['10. ten\r\n  3.\televen\n- dash\n* star', [list(true, 'ten', 'eleven'), list(false, 'dash', 'star')]],
  ['before\n- item\nafter', [p('before'), list(false, 'item'), p('after')]],
  ['- one\n\n- two', [list(false, 'one'), list(false, 'two')]],
  ['*Two lines\nin italics*', [{ type: 'aside', text: 'Two lines in italics' }]],
  ['*one* and *two*', [{ type: 'aside', text: 'one* and *two' }]],
  ['*a*', [p('*a*')]],
  ['*begins **bold** ends*', [p('*begins **bold** ends*')]],
  ['-\n1.', [p('- 1.')]],
])('parses %j', (body, blocks) => {
  expect(parse(body)).toEqual(blocks);
});

// In the fourth case no bold phrase fits, since a star stands inside it. The search moves on by
// one star and pairs single ones: "*a *" and "* c*".
it.each([
  ['a **b c** d', ['a ', 'b c:bold', ' d']],
  ['*a* and **b**', ['a:italic', ' and ', 'b:bold']],
  ['**open', ['**open']],
  ['**a *b* c**', ['*', 'a :italic', 'b', ' c:italic', '*']],
  ['***both***', ['*', 'both:bold', '*']],
])('styles %j', (text, pieces) => {
  expect(inlinePieces(text).map((piece) => (piece.style ? `${piece.text}:${piece.style}` : piece.text))).toEqual(
    pieces,
  );
});

it('finds every kind of block, and no forgotten marker, in the handbook itself', () => {
  const blocks = DOCUMENTS.flatMap(({ sections }) => sections.flatMap(({ body }) => parse(body)));
  // A callout counts under its variant, so each of the three boxes has to occur in the texts.
  const kinds = new Set(blocks.map((block) => (block.type === 'callout' ? block.variant : block.type)));
  expect([...kinds].sort()).toEqual(
    ['aside', 'h3', 'label', 'list', 'p', 'punch', 'punchGold', 'quote', 'rule', 'tip', 'warning'].sort(),
  );
  // Headings, labels and asides are taken without inlinePieces, so a bold phrase inside one of
  // them fails the check below.
  const shown = blocks.flatMap((block) => {
    if (block.type === 'h3' || block.type === 'label' || block.type === 'aside') return [block.text];
    const texts = block.type === 'list' ? block.items : [block.text];
    return texts.flatMap((text) => inlinePieces(text).map((piece) => piece.text));
  });
  expect(shown.filter((text) => /[*#>`[\]]/.test(text))).toEqual([]);
});

import { act, fireEvent, screen } from '@testing-library/react-native';
import { AccessibilityInfo, StyleSheet, type ViewProps } from 'react-native';

/**
 * A phone's screen reader for tests of the whole app. It knows a page by the properties that reach an Android phone, says
 * what stands there and does what can be done there, and hears what the app says by itself.
 */
interface Node {
  type: unknown;
  instance: unknown;
  // biome-ignore lint/suspicious/noExplicitAny: the properties of any view.
  props: any;
  parent: Node | null;
  children: (Node | string)[];
}

/** Something on the page that gets the focus when the user swipes through it. */
interface Stop {
  says: string;
  node: Node;
}

const PATIENCE_MS = 20_000;
/** The letters of icon fonts. */
const ICONS = /[\ue000-\uf8ff]|[\u{f0000}-\u{10ffff}]/gu;

const tidy = (words: string) => words.replace(ICONS, '').replace(/\s+/g, ' ').trim();
const isHost = (node: Node) => typeof node.type === 'string';
const nodesIn = (node: Node) => node.children.filter((child): child is Node => typeof child !== 'string');
const root = () => screen.UNSAFE_root as unknown as Node;

function isHidden({ props }: Node): boolean {
  const { opacity, display } = StyleSheet.flatten(props.style) ?? {};
  const isOut = props['aria-hidden'] === true || props.importantForAccessibility === 'no-hide-descendants';
  return isOut || opacity === 0 || display === 'none';
}

/** Gets the focus as a whole. */
const isControl = (node: Node) => node.type === 'TextInput' || (isHost(node) && node.props.accessible === true);

const labelOf = ({ type, props }: Node): string | undefined =>
  props['aria-label'] ?? props.accessibilityLabel ?? (type === 'Image' ? props.alt : undefined);

/** The words of a view, without those of controls inside it. */
function wordsOf(node: Node): string {
  if (isHost(node)) {
    if (isHidden(node)) return '';
    const label = labelOf(node);
    if (label !== undefined) return label;
  }
  const words = node.children.map((child) => {
    if (typeof child === 'string') return child;
    return isControl(child) ? '' : wordsOf(child);
  });
  return words.filter(Boolean).join(node.type === 'Text' ? '' : ' ');
}

function stateOf({ props }: Node): string[] {
  const isOn = props['aria-checked'] ?? props.accessibilityState?.checked;
  return [
    ...((props['aria-selected'] ?? props.accessibilityState?.selected) ? ['selected'] : []),
    ...(isOn === undefined ? [] : [isOn ? 'on' : 'off']),
    ...((props['aria-disabled'] ?? props.accessibilityState?.disabled) ? ['disabled'] : []),
  ];
}

const pagesIn = (node: Node): Node[] =>
  nodesIn(node).flatMap((child) => (child.type === 'RNSScreen' ? [child] : pagesIn(child)));

/** Inside a control only other controls get the focus. */
function stopsIn(node: Node, isInControl = false): Stop[] {
  if (isHost(node) && isHidden(node)) return [];
  // Of a stack of pages the phone draws the one in front.
  if (node.type === 'RNSScreenStack')
    return pagesIn(node)
      .slice(-1)
      .flatMap((page) => nodesIn(page).flatMap((each) => stopsIn(each)));
  const isStop =
    isControl(node) || (!isInControl && isHost(node) && (node.type === 'Text' || labelOf(node) !== undefined));
  const own = isStop ? [{ says: [tidy(wordsOf(node)), ...stateOf(node)].filter(Boolean).join(', '), node }] : [];
  const isClosed = isInControl || isControl(node) || node.type === 'Text';
  return [...own, ...nodesIn(node).flatMap((child) => stopsIn(child, isClosed))];
}

const stops = () => stopsIn(root()).filter(({ says }) => says !== '');
const matches = (says: string, words: string | RegExp) =>
  typeof words === 'string' ? says.startsWith(words) : words.test(says);

/** What a `ref` to this view holds. */
const instanceOf = (node: Node | null): unknown => node && (node.instance ?? instanceOf(node.parent));

/** What is read out when this view gets the focus: nothing where it is out of sight. */
const nameOf = (view: unknown) => stops().find(({ node }) => instanceOf(node) === view)?.says;

async function until(holds: () => boolean, complaint: () => string) {
  const end = Date.now() + PATIENCE_MS;
  while (!holds()) {
    if (Date.now() > end) throw new Error(`${complaint()}\nThe page says:\n${reader.read().join('\n')}`);
    await act(() => new Promise<void>((resolve) => setTimeout(resolve, 20)));
  }
}

let heard: string[] = [];

/** Begins to hear what the app says, and the name of all that it gives the focus to. Returns what ends that. */
export function listen(): () => void {
  jest.mocked(AccessibilityInfo.isScreenReaderEnabled).mockResolvedValue(true);
  const said = jest.mocked(AccessibilityInfo.announceForAccessibility);
  const focused = jest.mocked(AccessibilityInfo.sendAccessibilityEvent);
  said.mockImplementation((text) => void heard.push(text));
  focused.mockImplementation((view) => {
    const name = nameOf(view);
    if (name) heard.push(name);
  });
  return () => {
    said.mockReset();
    focused.mockReset();
  };
}

export const reader = {
  /** All that the page says, in its order. */
  read: () => stops().map(({ says }) => says),

  /** Waits until these words are heard, and tells all that was heard since the last time. */
  async hear(words: string): Promise<string[]> {
    await until(
      () => heard.some((all) => all.startsWith(words)),
      () => `Instead of "${words}" was heard: ${JSON.stringify(heard)}`,
    );
    const all = heard;
    heard = [];
    return all;
  },

  /** Waits until something on the page says this. */
  async find(words: string | RegExp, isWanted = (_: Node) => true): Promise<Node> {
    const look = () => stops().find(({ says, node }) => matches(says, words) && isWanted(node))?.node;
    await until(
      () => look() !== undefined,
      () => `Nothing says ${words}.`,
    );
    return look() as Node;
  },

  /** A double tap. The phone tells of a click, and of no touch. */
  async press(words: string | RegExp) {
    const node = await reader.find(words, ({ props }) => props.onClick && !props.accessibilityState?.disabled);
    const target = instanceOf(node);
    await act(async () => {
      for (let above = node.parent; above; above = above.parent) {
        if (isHost(above)) above.props.onClickCapture?.({ target });
      }
      node.props.onClick({ target, currentTarget: target, nativeEvent: {} });
    });
  },

  async type(words: string | RegExp, text: string) {
    const field = await reader.find(words, ({ type }) => type === 'TextInput');
    fireEvent.changeText(field as never, text);
    await act(async () => {});
  },

  /** Chooses an action from the screen reader's menu; `label` as it stands there. */
  async choose(words: string | RegExp, label?: string) {
    const { props } = await reader.find(words);
    const actions: ViewProps['accessibilityActions'] = props.accessibilityActions;
    const action = actions?.find((each) => each.label === label);
    if (!action) throw new Error(`${words} has no such action.`);
    await act(async () => props.onAccessibilityAction({ nativeEvent: { actionName: action.name } }));
  },
};

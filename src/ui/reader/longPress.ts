/** A long press that a screen reader, a switch and the voice offer as an action; `label` says what it does. */
export const longPress = (run: (() => void) | undefined, label?: string) =>
  run && {
    onLongPress: run,
    accessibilityActions: [label ? { name: 'longpress', label } : { name: 'longpress' }],
    onAccessibilityAction: run,
  };

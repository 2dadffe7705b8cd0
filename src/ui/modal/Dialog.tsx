import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTakesFocus } from '#/ui/reader';

interface Props {
  /** Read out by a screen reader when it opens. */
  label: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** What has opened over a page. It takes the focus of a screen reader, and gives it back. */
export function Dialog({ label, style, children }: Props) {
  const dialog = useTakesFocus();
  return (
    <View ref={dialog} role="dialog" aria-modal aria-label={label} style={style}>
      {children}
    </View>
  );
}

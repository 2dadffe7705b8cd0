import { StyleSheet, Text, type TextProps } from 'react-native';

/** A text that leaves no word alone on its last line. Centred, all its lines are about equally long. */
export const BalancedText = (props: TextProps) => (
  <Text
    textBreakStrategy={StyleSheet.flatten(props.style)?.textAlign === 'center' ? 'balanced' : 'highQuality'}
    {...props}
  />
);

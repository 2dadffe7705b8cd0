import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native';

const balanced = { textWrap: 'balance' } as TextStyle;
const wrapped = { textWrap: 'pretty' } as TextStyle;

export const BalancedText = ({ style, ...rest }: TextProps) => (
  <Text {...rest} style={[StyleSheet.flatten(style)?.textAlign === 'center' ? balanced : wrapped, style]} />
);

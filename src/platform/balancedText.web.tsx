import { Text, type TextProps, type TextStyle } from 'react-native';

const balanced = { textWrap: 'balance' } as TextStyle;

export const BalancedText = ({ style, ...rest }: TextProps) => <Text {...rest} style={[balanced, style]} />;

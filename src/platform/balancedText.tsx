import { Text, type TextProps } from 'react-native';

/** A text whose lines are about equally long, so that no word is left alone on the last one. */
export const BalancedText = (props: TextProps) => <Text textBreakStrategy="balanced" {...props} />;

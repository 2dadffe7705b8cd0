import { StyleSheet } from 'react-native';
import { type AppTheme, radius } from '#/ui/theme';

/** Border and background of a single row or a list. */
export const framed = (theme: AppTheme) => ({
  borderRadius: radius.md,
  borderWidth: StyleSheet.hairlineWidth,
  borderColor: theme.border,
  backgroundColor: theme.surface,
});

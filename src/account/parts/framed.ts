import { StyleSheet } from 'react-native';
import { type AppTheme, radius } from '#/ui/theme';

/** The edge and the ground of a row or a list that stands by itself. */
export const framed = (theme: AppTheme) => ({
  borderRadius: radius.md,
  borderWidth: StyleSheet.hairlineWidth,
  borderColor: theme.border,
  backgroundColor: theme.surface,
});

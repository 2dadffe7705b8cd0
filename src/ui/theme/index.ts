export * from './AppThemeProvider';
export * from './backgrounds';
export { colors } from './colors';
export { radius, spacing, typography } from './scales';
export { themedStyles } from './themedStyles';
export * from './themes';

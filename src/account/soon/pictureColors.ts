import { accentTint, useAppPalette } from '#/ui/frame';
import { useTheme } from '#/ui/theme';

/** The page's own colours where it has a palette, else the theme's. */
export function usePictureColors() {
  const palette = useAppPalette();
  const { theme } = useTheme();
  const { surface, border, accent } = palette ?? theme;
  return {
    ground: palette?.ground ?? theme.background,
    surface,
    border,
    accent,
    tint: palette?.tint ?? accentTint(accent),
  };
}

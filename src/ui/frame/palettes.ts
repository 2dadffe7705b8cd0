import { createContext, useContext } from 'react';

/** The own colours of a sub-app's page, in place of the theme's. */
export interface AppPalette {
  ground: string;
  surface: string;
  border: string;
  accent: string;
  /** A soft accent fill. */
  tint?: string;
}

export const APP_PALETTES = {
  arrangements: { ground: '#1b1020', surface: '#28172e', border: '#40263f', accent: '#ff8fb1' },
  creator: { ground: '#130f1d', surface: '#1d1730', border: '#33294d', accent: '#a78bfa' },
  playrooms: {
    ground: '#0e1716',
    surface: '#152220',
    border: '#243835',
    accent: '#3ec9b0',
    tint: 'rgba(62,201,176,0.14)',
  },
} satisfies Record<string, AppPalette>;

/** Given to the pages of a sub-app that has colours of its own. */
export const AppPaletteContext = createContext<AppPalette | null>(null);
export const useAppPalette = () => useContext(AppPaletteContext);

/** The colour made see-through; a colour that is not "#" and six digits stays as it is. */
export const accentTint = (color: string, alpha = '22') => (/^#[0-9a-f]{6}$/i.test(color) ? color + alpha : color);

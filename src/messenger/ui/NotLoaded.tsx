import type { ComponentProps } from 'react';
import { NotLoaded as AppNotLoaded } from '#/ui/parts/NotLoaded';
import { NightColors } from '#/ui/theme';

/** The app's own, on the messenger's dark ground. */
export const NotLoaded = (props: ComponentProps<typeof AppNotLoaded>) => (
  <NightColors>
    <AppNotLoaded {...props} />
  </NightColors>
);

import type { ComponentProps } from 'react';
import { LoadFailure } from './LoadFailure';
import { Waiting } from './Waiting';

type Props = Omit<ComponentProps<typeof LoadFailure>, 'message'> & { error: string | null | undefined };

/** In the place of what is not known yet: a wheel while it loads, or why it could not be loaded. */
export const NotLoaded = ({ error, ...failure }: Props) =>
  error ? <LoadFailure message={error} {...failure} /> : <Waiting />;

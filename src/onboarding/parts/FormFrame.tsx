import type { ReactNode } from 'react';
import { ScreenContainer } from '#/ui/frame';
import { PageBody } from '#/ui/parts/PageBody';
import { Entrance } from './Entrance';

interface Props {
  /** The human verification, which is drawn but never seen. */
  host: ReactNode;
  /** Which page stands in the frame: each begins at its top. */
  page: string;
  message?: string | null;
  children: ReactNode;
}

/** The frame of all sign-in and sign-up pages. */
export const FormFrame = ({ host, page, message, children }: Props) => (
  <ScreenContainer edges={['top', 'bottom']}>
    {host}
    <PageBody key={page} message={message}>
      <Entrance>{children}</Entrance>
    </PageBody>
  </ScreenContainer>
);

import type { ReactNode } from 'react';
import { useStack } from '#/navigation';
import { ScreenContainer, ScreenHeader } from '#/ui/frame';
import { PageBody } from '#/ui/parts/PageBody';

interface Props {
  title: string;
  /** Without it Back leads to the page before. */
  onBack?: () => void;
  /** What went wrong. */
  message?: string | null;
  footer?: ReactNode;
  children: ReactNode;
}

/** A page of the account tab with more on it than rows. */
export function SettingsPage({ title, onBack, children, ...body }: Props) {
  const { goBack } = useStack();
  return (
    <ScreenContainer edges={['top']} homeBar>
      <ScreenHeader title={title} onBack={onBack ?? goBack} />
      <PageBody {...body}>{children}</PageBody>
    </ScreenContainer>
  );
}

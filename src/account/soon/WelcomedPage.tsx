import type { ReactNode } from 'react';
import { useMaintenanceGate, useWelcomeCodes, WELCOME_CODES, WelcomeGate } from '#/gates';
import { ScreenContainer } from '#/ui/frame';

interface Props {
  moduleKey: 'arrangements' | 'creator';
  children: ReactNode;
}

/** A sub-app's page with its maintenance gate and, until they are accepted, its rules. */
export function WelcomedPage({ moduleKey, children }: Props) {
  useMaintenanceGate(moduleKey);
  const { hydrated, isAccepted, accept } = useWelcomeCodes();
  if (hydrated && !isAccepted(moduleKey)) {
    const { icon, logo } = WELCOME_CODES[moduleKey];
    return <WelcomeGate moduleKey={moduleKey} icon={icon} logo={logo} onAccept={() => accept(moduleKey)} />;
  }
  return (
    <ScreenContainer edges={['top']} style={{ paddingHorizontal: 0 }}>
      {hydrated && children}
    </ScreenContainer>
  );
}

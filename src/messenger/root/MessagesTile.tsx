import { useEffect, useRef } from 'react';
import { inBackground } from '#/inBackground';
import { records } from '../core/recordStore';
import { AuthProvider, useAuth } from '../host/AuthProvider';
import { TileContext, type TileSeams } from '../host/tileSeams';
import { ThemeProvider } from '../ui/ThemeProvider';
import { Gate } from './Gate';

interface Props {
  handoffToken: string | null;
  seams: TileSeams;
  /** One more each time the messenger is opened. */
  openNonce: number;
  /** The messenger back end refused the token, and somebody has opened the messenger again since. */
  onRefused: () => void;
}

/** The messenger's one entrance: an app of its own, which reaches the app around it through the seams alone. */
export function MessagesTile({ handoffToken, seams, openNonce, onRefused }: Props) {
  useEffect(() => inBackground(records.initReadReceiptDefault()), []);
  return (
    <TileContext value={seams}>
      <ThemeProvider>
        <AuthProvider handoffToken={handoffToken}>
          <SignInAgain openNonce={openNonce} onRefused={onRefused} />
          <Gate />
        </AuthProvider>
      </ThemeProvider>
    </TileContext>
  );
}

function SignInAgain({ openNonce, onRefused }: Pick<Props, 'openNonce' | 'onRefused'>) {
  const { authState } = useAuth();
  const lastOpening = useRef(openNonce);
  useEffect(() => {
    if (lastOpening.current === openNonce) return;
    lastOpening.current = openNonce;
    if (authState === 'signedout') onRefused();
  }, [openNonce]);
  return null;
}

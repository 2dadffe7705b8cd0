import { useContext, useEffect, useRef } from 'react';
import { inBackground } from '#/base/inBackground';
import { AuthProvider, useAuth } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { TileContext, type TileSeams } from '../seams/tileSeams';
import { ThemeProvider } from '../ui/ThemeProvider';
import { Gate } from './Gate';

interface Props {
  handoffToken: string | null;
  seams: TileSeams;
  /** One more each time the messenger is opened. */
  openNonce: number;
  /** The sign-in had failed, and the messenger has come to the front again. */
  onRefused: () => void;
}

/** The messenger's only entrance. It reaches the app around it through `seams` alone. */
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
  const { visible = false } = useContext(TileContext);
  const last = useRef({ openNonce, visible });
  useEffect(() => {
    const before = last.current;
    last.current = { openNonce, visible };
    const comesToFront = openNonce !== before.openNonce || (visible && !before.visible);
    if (comesToFront && authState === 'signedout') onRefused();
  }, [openNonce, visible]);
  return null;
}

import { useEffect } from 'react';
import { inBackground } from '#/base/inBackground';
import { AuthProvider } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { TileContext, type TileSeams } from '../seams/tileSeams';
import { ThemeProvider } from '../ui/ThemeProvider';
import { Gate } from './Gate';

interface Props {
  handoffToken: string | null;
  seams: TileSeams;
}

/** The messenger's only entrance. It reaches the app around it through `seams` alone. */
export function MessagesTile({ handoffToken, seams }: Props) {
  return (
    <TileContext value={seams}>
      <MessagesRoot handoffToken={handoffToken} />
    </TileContext>
  );
}

function MessagesRoot({ handoffToken }: Pick<Props, 'handoffToken'>) {
  useEffect(() => inBackground(records.initReadReceiptDefault()), []);
  return (
    <ThemeProvider>
      <AuthProvider handoffToken={handoffToken}>
        <Gate />
      </AuthProvider>
    </ThemeProvider>
  );
}

import { useContext } from 'react';
import { codeFromShareLink } from '#/navigation';
import { showSecureAlert } from '#/ui/modal';
import { TileContext } from '../seams/tileSeams';
import { type MessagesKey, useT } from '../ui/text';

/** The contact code in what a QR code says: a share link, or the code itself. */
const codeFromScan = (text: string): string => codeFromShareLink(text) ?? text.trim();

/** Scans a contact code with the app's camera. Null when there is none, or it was given up. */
export function useScanCode(title: MessagesKey, explanation: MessagesKey): () => Promise<string | null> {
  const t = useT();
  const { onScanCode } = useContext(TileContext);
  return async () => {
    if (!onScanCode) {
      showSecureAlert(t(title), t(explanation));
      return null;
    }
    const text = await onScanCode();
    return text === null ? null : codeFromScan(text);
  };
}

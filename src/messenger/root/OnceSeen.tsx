import { type ReactNode, useContext, useState } from 'react';
import { TileContext } from '../seams/tileSeams';

/**
 * As long as the messenger has only been started out of sight, it has no pages: they would protect the window against
 * screenshots, or open the keyboard.
 */
export function OnceSeen({ children }: { children: ReactNode }) {
  const { visible = false } = useContext(TileContext);
  const [isSeen, setSeen] = useState(visible);
  if (visible && !isSeen) setSeen(true);
  return isSeen && children;
}

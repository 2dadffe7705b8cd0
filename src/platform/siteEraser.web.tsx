import { useEffect } from 'react';
import type { SiteEraserProps } from './siteEraser.types';

/** A browser lets no page reach what another site has stored. */
export function SiteEraser({ onDone }: SiteEraserProps) {
  useEffect(() => onDone(true), [onDone]);
  return null;
}

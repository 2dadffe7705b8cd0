import { useEffect, useRef } from 'react';
import type { Text, View } from 'react-native';
import { focusOn, takeFocus } from '#/platform/screenReader';
import { useIsInSight } from './Covered';

type Readable = View & Text;

/**
 * For the first words of what opens over a page: they take the focus of a screen reader, and give it back to where it
 * was.
 */
export function useTakesFocus() {
  const words = useRef<Readable>(null);
  const isInSight = useIsInSight();
  useEffect(() => (isInSight && words.current ? takeFocus(words.current) : undefined), [isInSight]);
  return words;
}

/** For the heading of what takes the place of something else on the same page, each time when `content` changes. */
export function useFocusOnChange(content: unknown) {
  const heading = useRef<Readable>(null);
  const isInSight = useIsInSight();
  const shown = useRef(content);
  useEffect(() => {
    if (shown.current === content || !isInSight) return;
    shown.current = content;
    if (heading.current) focusOn(heading.current);
  }, [content, isInSight]);
  return heading;
}

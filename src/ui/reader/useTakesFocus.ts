import { useEffect, useRef } from 'react';
import type { Text, TextInput, View } from 'react-native';
import { focusOn, takeFocus } from '#/platform/screenReader';
import { useIsInSight } from './Covered';

/**
 * For the heading of a page, or of what opens over one: it takes the focus of a screen reader, and gives it back to where
 * it was. Where `content` changes in place, it takes the focus anew.
 */
export function useTakesFocus(content?: unknown) {
  const heading = useRef<View & Text>(null);
  const isInSight = useIsInSight();
  const taken = useRef<{ content: unknown; giveBack: () => void }>(undefined);

  useEffect(() => {
    if (!isInSight || !heading.current) return;
    if (!taken.current) taken.current = { content, giveBack: takeFocus(heading.current) };
    else if (taken.current.content !== content) {
      taken.current.content = content;
      focusOn(heading.current);
    }
  }, [isInSight, content]);
  useEffect(() => () => taken.current?.giveBack(), []);
  return heading;
}

/** For the heading or field of a part of the page, which takes the focus when another part stands in its place. */
export function useFocusOnChange(content: unknown) {
  const target = useRef<View & Text & TextInput>(null);
  const shown = useRef(content);
  useEffect(() => {
    if (content !== shown.current && target.current) focusOn(target.current);
    shown.current = content;
  }, [content]);
  return target;
}

import { useLayoutEffect } from 'react';
import { createDoubleTap } from '#/ui/doubleTap';
import { useIsInSight } from '#/ui/reader';

/**
 * For buttons that accept, add, vouch for, block, unblock or report somebody. What is pressed gives its place to them: the
 * page above, a question, or the card or row that was answered before.
 */
export const answers = createDoubleTap();

/** Inside each page: they take no press when it has just come to the front, or a question over it was answered. */
export function HoldsAnswers() {
  const isInSight = useIsInSight();
  // At once: the second tap may already be waiting.
  useLayoutEffect(() => {
    if (isInSight) answers.note();
  }, [isInSight]);
  return null;
}

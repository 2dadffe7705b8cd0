import { useEffect, useState } from 'react';
import { vibrate } from '#/platform/feedback';
import { createPanicHold, type FillEffects } from './panicHold';

const TICK_VIBRATION_MS = 20;
const NOT_DRAWN: FillEffects = { fill() {}, drain() {}, empty() {} };

/** A hold that raises the alarm, for as long as its component is there. */
export function usePanicHold(drawn = NOT_DRAWN) {
  const [hold] = useState(() => createPanicHold({ ...drawn, tick: () => vibrate(TICK_VIBRATION_MS) }));
  useEffect(() => hold.end, [hold]);
  return hold;
}

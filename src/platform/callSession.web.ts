import type { CallSession } from './callSession.types';

/** A browser decides by itself where sound goes. */
export const callSession: CallSession = { begin() {}, end() {} };

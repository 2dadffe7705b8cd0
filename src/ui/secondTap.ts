import { useState } from 'react';

/** The second tap of a double one comes within this time. */
export const DOUBLE_TAP_MS = 400;

function createSecondTap() {
  let changedAt = Number.NEGATIVE_INFINITY;
  return {
    /** The page changes under the finger: something else takes the button's place. */
    expect() {
      changedAt = Date.now();
    },
    /** Whether a press now was meant for what stood there before. */
    isNow: () => Math.abs(Date.now() - changedAt) < DOUBLE_TAP_MS,
  };
}

/** For buttons that, once they have done their work, give their place to another one: a double tap would press both. */
export const useSecondTap = () => useState(createSecondTap)[0];

import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';

const isReduced = createStore(false);
AccessibilityInfo.isReduceMotionEnabled().then(isReduced.set, ignoreFailure);
AccessibilityInfo.addEventListener('reduceMotionChanged', isReduced.set);

/** Whether the phone asks apps for less motion. */
export const useReducedMotion = (): boolean => useSyncExternalStore(isReduced.subscribe, isReduced.get);

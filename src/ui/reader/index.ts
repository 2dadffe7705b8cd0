export { Covered, InSight, useIsInSight } from './Covered';
export { longPress } from './longPress';
export { SaidText } from './SaidText';
export { useSaid } from './useSaid';
export { useFocusOnChange, useTakesFocus } from './useTakesFocus';

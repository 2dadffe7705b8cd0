export { Covered, InSight, useIsInSight } from './Covered';
export { SaidText } from './SaidText';
export { useSaid } from './useSaid';
export { useFocusOnChange, useTakesFocus } from './useTakesFocus';

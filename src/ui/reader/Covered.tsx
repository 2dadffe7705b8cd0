import { createContext, type ReactNode, useContext } from 'react';
import { View, type ViewProps } from 'react-native';
import { outOfReach } from '#/platform/covered';

const IsInSight = createContext(true);

/** False for what lies behind a layer or another page: it neither speaks nor takes the focus. */
export const useIsInSight = () => useContext(IsInSight);

/** What is drawn here can be behind something else, in the ways that its parents do not know of. */
export function InSight({ value, children }: { value: boolean; children: ReactNode }) {
  return <IsInSight value={useIsInSight() && value}>{children}</IsInSight>;
}

/**
 * Holds what other layers may lie over. While they do, a screen reader finds nothing of it. It is a view of its own all
 * the time: one that comes and goes would take the keyboard from a field.
 */
export function Covered({ by, children, ...view }: ViewProps & { by: boolean }) {
  return (
    <View collapsable={false} {...view} {...outOfReach(by)}>
      <InSight value={!by}>{children}</InSight>
    </View>
  );
}

import { createContext, type ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { type Edge, useSafeAreaInsets } from 'react-native-safe-area-context';
import { spacing, useTheme } from '#/ui/theme';
import { BackgroundField } from './BackgroundField';
import { useAppPalette } from './palettes';
import { footerBarTop } from './tabBarMetrics';

interface Props extends ViewProps {
  children: ReactNode;
  /** The safe-area edges that the screen keeps clear. */
  edges?: readonly Edge[];
  /** The floating tab bar is drawn over this screen. */
  homeBar?: boolean;
}

const bothEdges: readonly Edge[] = ['top', 'bottom'];

/** What the screen around it keeps free on the left and on the right. */
export const SidePaddingContext = createContext(0);

/** The frame of nearly every screen: its ground, the safe area and the room for the tab bar. */
export function ScreenContainer({ children, style, edges = bothEdges, homeBar = false, ...rest }: Props) {
  const { theme, backgroundId } = useTheme();
  const insets = useSafeAreaInsets();
  const palette = useAppPalette();
  const ground = palette?.ground ?? theme.background;
  const hasPicture = !palette && backgroundId !== 'none';
  const sidePadding = Number(StyleSheet.flatten(style)?.paddingHorizontal ?? spacing.lg);
  const clear = (edge: Edge) => (edges.includes(edge) ? insets[edge] : 0);

  return (
    <View
      style={{
        flex: 1,
        backgroundColor: ground,
        paddingTop: clear('top'),
        paddingBottom: clear('bottom'),
        paddingLeft: clear('left'),
        paddingRight: clear('right'),
      }}
    >
      {hasPicture && <BackgroundField />}
      <View
        {...rest}
        style={[
          styles.content,
          { backgroundColor: hasPicture ? 'transparent' : ground },
          style,
          homeBar && { paddingBottom: footerBarTop(insets.bottom) },
        ]}
      >
        <SidePaddingContext value={sidePadding}>{children}</SidePaddingContext>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ content: { flex: 1, paddingHorizontal: spacing.lg } });

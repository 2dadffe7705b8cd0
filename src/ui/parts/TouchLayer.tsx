import { Pressable, type PressableProps, StyleSheet } from 'react-native';
import { radius, themedStyles } from '#/ui/theme';

interface Props extends Pick<PressableProps, 'onPress' | 'onLongPress' | 'delayLongPress'> {
  /** Names what a press does; the texts below the layer are read one by one. */
  label: string;
}

/** Makes everything that its parent shows one button. */
export function TouchLayer({ label, ...rest }: Props) {
  const styles = useStyles();
  return (
    <Pressable
      {...rest}
      role="button"
      aria-label={label}
      style={({ pressed }) => [StyleSheet.absoluteFill, styles.layer, pressed && styles.pressed]}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  layer: { borderRadius: radius.md },
  pressed: { opacity: 0.4, backgroundColor: theme.background },
}));

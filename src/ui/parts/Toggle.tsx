import { Switch } from 'react-native';
import { unlessSecondTap } from '#/platform/touch';
import { useTheme } from '#/ui/theme';

interface Props {
  /** What it switches, for screen readers. */
  label: string;
  value: boolean;
  onChange?: (value: boolean) => void;
  disabled?: boolean;
  tone?: 'accent' | 'success';
}

/** The phone's own switch in the app's colours. */
export function Toggle({ label, value, onChange, disabled = false, tone = 'accent' }: Props) {
  const { theme } = useTheme();
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      onValueChange={unlessSecondTap(onChange)}
      disabled={disabled}
      trackColor={{ true: theme[tone], false: theme.ringTrack }}
      thumbColor={theme.white}
      // react-native-web colours the thumb by this property while the switch is on.
      {...{ activeThumbColor: theme.white }}
      style={disabled && { opacity: 0.5 }}
    />
  );
}

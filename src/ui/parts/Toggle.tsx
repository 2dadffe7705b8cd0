import { Switch } from 'react-native';
import { useTheme } from '#/ui/theme';

interface Props {
  /** What it switches, for those who cannot see the words beside it. */
  label: string;
  value: boolean;
  onChange?: (value: boolean) => void;
  disabled?: boolean;
}

/** The phone's own switch in the app's colours. */
export function Toggle({ label, value, onChange, disabled = false }: Props) {
  const { theme } = useTheme();
  return (
    <Switch
      aria-label={label}
      value={value}
      onValueChange={onChange}
      disabled={disabled}
      trackColor={{ true: theme.accent, false: theme.ringTrack }}
      thumbColor={theme.white}
      // The browser's form has a colour of its own for the thumb while it is on.
      {...{ activeThumbColor: theme.white }}
      style={disabled && { opacity: 0.5 }}
    />
  );
}

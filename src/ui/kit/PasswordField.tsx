import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable } from 'react-native';
import { useTheme } from '#/ui/theme';
import { IconField, type IconFieldProps } from './IconField';

export function PasswordField(props: IconFieldProps) {
  const { theme } = useTheme();
  const [isShown, setShown] = useState(false);
  return (
    <IconField autoCapitalize="none" autoCorrect={false} {...props} secureTextEntry={!isShown}>
      <Pressable
        role="button"
        aria-label={isShown ? 'Hide password' : 'Show password'}
        onPress={() => setShown(!isShown)}
        hitSlop={8}
        style={{ minWidth: 32, minHeight: 32, alignItems: 'center', justifyContent: 'center' }}
      >
        <Ionicons name={isShown ? 'eye-off-outline' : 'eye-outline'} size={18} color={theme.textMuted} />
      </Pressable>
    </IconField>
  );
}

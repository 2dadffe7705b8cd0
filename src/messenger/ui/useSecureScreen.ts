import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';

/** Protects the window against screenshots each time the page comes to the front. The messenger never takes that back. */
export function useSecureScreen(): void {
  // The handle picker stands above the navigator.
  const navigation = useContext(NavigationContext);
  useEffect(() => {
    const protect = () => secureScreen.setSecure?.(true);
    if (!navigation) return protect();
    if (navigation.isFocused()) protect();
    return navigation.addListener('focus', protect);
  }, [navigation]);
}

import Ionicons from '@expo/vector-icons/Ionicons';

/** A laptop for browsers, a phone for everything else. */
export const DeviceIcon = ({ platform, color, size = 20 }: { platform: string; color: string; size?: number }) => (
  <Ionicons
    aria-hidden
    name={platform === 'web' ? 'laptop-outline' : 'phone-portrait-outline'}
    size={size}
    color={color}
  />
);

import { useState } from 'react';
import { Image, View } from 'react-native';
import { useTheme } from '#/ui/theme';
import { avatarSource } from './builtIn';
import { InitialAvatar } from './InitialAvatar';

interface Props {
  name: string;
  photoUrl?: string | null;
  avatarKey?: string | null;
  size?: number;
  /** Off while the person's avatar record has not been read yet: no initial flashes up before a picture. */
  known?: boolean;
}

export function Avatar({ name, photoUrl, avatarKey, size = 64, known = true }: Props) {
  const { theme } = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2, backgroundColor: theme.surface };
  const builtIn = avatarSource(avatarKey);
  /** The address whose photo could not be loaded. */
  const [missing, setMissing] = useState<string | null>(null);

  if (photoUrl && photoUrl !== missing) {
    return (
      <Image
        source={{ uri: photoUrl }}
        onError={() => setMissing(photoUrl)}
        resizeMode="cover"
        style={circle}
        role="img"
        alt={`${name}'s photo`}
      />
    );
  }
  if (builtIn) return <Image source={builtIn} resizeMode="cover" style={circle} role="img" alt={`${name}'s avatar`} />;
  if (!known) return <View style={circle} role="img" aria-label={name} />;
  return <InitialAvatar name={name} size={size} />;
}

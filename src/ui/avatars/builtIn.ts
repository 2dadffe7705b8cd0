import type { ImageSourcePropType } from 'react-native';
import king from '#/assets/images/avatar-king.png';
import queen from '#/assets/images/avatar-queen.png';

export const AVATAR_KEYS = ['king', 'queen'] as const;
type AvatarKey = (typeof AVATAR_KEYS)[number];

export const AVATARS: Record<AvatarKey, { key: AvatarKey; label: string; source: ImageSourcePropType }> = {
  king: { key: 'king', label: 'King', source: king },
  queen: { key: 'queen', label: 'Queen', source: queen },
};

export const AVATAR_LIST = AVATAR_KEYS.map((key) => AVATARS[key]);
export const DEFAULT_AVATAR_KEY: AvatarKey = 'king';

export const isAvatarKey = (value: unknown): value is AvatarKey => AVATAR_KEYS.some((key) => key === value);
export const avatarSource = (value: unknown) => (isAvatarKey(value) ? AVATARS[value].source : null);

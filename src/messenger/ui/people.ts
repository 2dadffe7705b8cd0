export { colorFor, initialOf } from '../chat/people';

/** People and groups without a picture show their initial on one of these. */
export const AVATAR_COLORS = ['#7c5cff', '#1aa89a', '#d0567f', '#d0913a', '#4f83cc', '#b268d6'] as const;

export const avatarColor = (index: number): string => AVATAR_COLORS[index] ?? AVATAR_COLORS[0];

import facebook from 'simple-icons/icons/facebook.svg';
import instagram from 'simple-icons/icons/instagram.svg';
import reddit from 'simple-icons/icons/reddit.svg';
import tiktok from 'simple-icons/icons/tiktok.svg';
import x from 'simple-icons/icons/x.svg';
import youtube from 'simple-icons/icons/youtube.svg';

/** The platforms on which the maker may have an account, in the order in which they are shown. */
export const SOCIAL_PLATFORMS = [
  { slug: 'tiktok', label: 'TikTok' },
  { slug: 'instagram', label: 'Instagram' },
  { slug: 'reddit', label: 'Reddit' },
  { slug: 'x', label: 'X' },
  { slug: 'youtube', label: 'YouTube' },
  { slug: 'facebook', label: 'Facebook' },
] as const;

const MARKS = new Map([
  ['tiktok', tiktok],
  ['instagram', instagram],
  ['reddit', reddit],
  ['x', x],
  ['youtube', youtube],
  ['facebook', facebook],
]);

/** The data of a mark's path, in a square of 24 by 24. */
export const brandMark = (slug: string): string | undefined => MARKS.get(slug);
export const hasBrandMark = (slug: string): boolean => MARKS.has(slug);

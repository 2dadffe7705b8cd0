import type { CreateBackEnd } from '../backEnd.ts';

/** Some platforms have no address or no name. */
const LINKS = [
  { platform: 'instagram', url: 'https://instagram.example/kestrava', handle: '@kestrava' },
  { platform: 'x', url: 'https://x.example/kestrava_app', handle: '@kestrava_app' },
  { platform: 'youtube', url: 'https://youtube.example/kestrava', handle: '' },
  { platform: 'tiktok', url: '', handle: '@kestrava' },
];

export const createSocialLinks: CreateBackEnd = () => ({
  prefix: '/social',
  reset() {},
  routes: { 'GET /links': () => ({ links: LINKS }) },
});

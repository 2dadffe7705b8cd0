import { apiRequest } from '#/api/client';
import { outsideAddress } from '#/ui/links';

export interface SocialLink {
  /** Missing where the maker has no account yet. */
  url: string | null;
  handle: string;
}

/** The maker's accounts by platform. An address that may not be opened counts as missing; of two entries the later one. */
export async function getSocialLinks(): Promise<Map<unknown, SocialLink>> {
  const answer = await apiRequest<{ links?: unknown }>('/social/links');
  if (!Array.isArray(answer?.links)) return new Map();
  return new Map(
    answer.links.map((link) => [
      link?.platform,
      { url: outsideAddress(link?.url), handle: typeof link?.handle === 'string' ? link.handle : '' },
    ]),
  );
}

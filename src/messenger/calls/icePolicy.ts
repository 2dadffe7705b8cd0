/** "relay" keeps this phone's address from the peer: sound goes through relay servers only. */
export type IcePolicy = 'relay' | 'all';

export const icePolicyFor = ({ verified, forceRelay }: { verified: boolean; forceRelay: boolean }): IcePolicy =>
  verified && !forceRelay ? 'all' : 'relay';

/** Whether a candidate line may leave this phone. An empty one says that there are no more. */
export function candidateAllowed(candidate: string, policy: IcePolicy): boolean {
  const line = candidate.trim().toLowerCase();
  return policy === 'all' || line === '' || /\btyp\s+relay\b/.test(line);
}

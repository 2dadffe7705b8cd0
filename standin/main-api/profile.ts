import { iso } from '../clock.ts';
import type { Person } from '../people.ts';
import type { TokenPair } from '../tokens.ts';

/** The user record that the app keeps with its session. */
const cachedUser = ({ id, workingName, email, username, status }: Person) => ({
  id,
  workingName,
  email,
  username,
  verificationStatus: status,
});

export const signedIn = (person: Person, pair: TokenPair) => ({ ...pair, user: cachedUser(person) });

/** What a person reads about their own account. */
export const userProfile = (person: Person) => ({
  ...cachedUser(person),
  usernameChangeAvailable: !person.usernameChanged,
  createdAt: iso(person.createdAt),
  dateOfBirth: person.dateOfBirth,
  phone: person.phone,
  marketingConsent: person.marketingConsent,
  avatarKey: person.avatarKey,
  avatarUrl: person.avatarUrl,
  avatarPhotoStatus: person.avatarPhotoStatus,
});

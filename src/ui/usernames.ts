export const USERNAME_MIN = 3;
export const USERNAME_MAX = 20;

/** A letter first; underscores one at a time, between letters and digits. */
export const USERNAME_PATTERN = /^[a-z][a-z0-9]*(?:_[a-z0-9]+)*$/;

/** Removes from a typed or pasted text what a username may not contain. */
export const normaliseUsername = (typed: string): string =>
  typed
    .toLowerCase()
    .replace(/[^a-z0-9_]/g, '')
    .slice(0, USERNAME_MAX);

export const isUsernameValidFormat = (username: string): boolean =>
  username.length >= USERNAME_MIN && username.length <= USERNAME_MAX && USERNAME_PATTERN.test(username);

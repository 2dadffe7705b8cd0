/** Where the stand-in back end answers in development, unless the build names another place. */
export const standInUrl = (): string => 'http://localhost:8787';

/** The app key of the stand-in's lookup gateway. A phone's build names its own, or has no lookups. */
export const standInAppKey = (): string | null => null;

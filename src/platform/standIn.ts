/** Where the stand-in back end answers in development, unless the build names another place. */
export const standInUrl = (): string => 'http://localhost:8787';

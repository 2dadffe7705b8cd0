const EMAIL = /^\S+@\S+\.\S+$/;

/** Checks only the form; a code or a link confirms the address. */
export const isEmail = (typed: string): boolean => EMAIL.test(typed.trim());

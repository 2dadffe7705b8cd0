/**
 * What the client reports say of phone numbers, without a session and without a screen. Other rooms come in here too:
 * whoever meets numbers elsewhere finds them in a text and has them checked.
 */
export * from './contacts';
export { LOOKUP_APP_KEY, LOOKUP_MAX_NUMBERS, lookupAll, lookupBatch } from './gateway';
export { type DetectedNumber, detectNumbers, normaliseGB, numbersFromText } from './numbers';
export { decodeResult, type LookupVerdict, RED_FLAG_CATEGORIES } from './verdicts';

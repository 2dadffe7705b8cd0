/**
 * Finds phone numbers in texts and looks them up in the client reports, without a session and without screens. Other
 * features import this entry.
 */
export * from './contacts';
export { LOOKUP_APP_KEY, LOOKUP_MAX_NUMBERS, lookupAll, lookupBatch } from './gateway';
export { type DetectedNumber, detectNumbers, normaliseGB, numbersFromText } from './numbers';
export { decodeResult, type LookupVerdict, RED_FLAG_CATEGORIES } from './verdictCode';

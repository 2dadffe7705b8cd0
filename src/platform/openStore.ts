import { inBackground } from '#/base/inBackground';
import { storage } from './storage';

/** Imported for its effect: the first page waits for stored values, and the rest of the program loads meanwhile. */
inBackground(storage.names());

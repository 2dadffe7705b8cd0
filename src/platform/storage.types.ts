import type { ValueName } from './kept';

/** Text values by name. Every operation may fail, as on a phone whose disk is full. */
export interface KeyValueStore {
  get(name: ValueName): Promise<string | null>;
  set(name: ValueName, value: string): Promise<void>;
  remove(name: string): Promise<void>;
  names(): Promise<string[]>;
  /** What was removed may stay on the disk, encrypted, until the store is written anew: now. */
  compact(): Promise<void>;
}

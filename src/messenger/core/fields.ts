/** What the messenger's JSON is made of: a field that is not set is left out, and a flag is the number 1. */
export type Fields = Record<string, unknown>;

export const isText = (value: unknown): value is string => typeof value === 'string';
export const flag = (on?: boolean) => (on ? 1 : undefined);
export const positive = (value?: unknown) => (typeof value === 'number' && value > 0 ? value : undefined);

/** A copy without the fields that are not set. */
export function tidy<Value extends object>(value: Value): Value {
  return Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined)) as Value;
}

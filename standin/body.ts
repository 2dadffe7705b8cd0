import { type Call, refuse } from './http.ts';

const wrong = (message: string, field: string): never => refuse(400, 'VALIDATION_ERROR', message, { field });

/** The members of a call's JSON body; refuses a body that is no object. */
export function fields(call: Call): Record<string, unknown> {
  const { body } = call;
  if (typeof body !== 'object' || body === null || Array.isArray(body)) {
    return refuse(400, 'VALIDATION_ERROR', 'A JSON object is expected.');
  }
  return body as Record<string, unknown>;
}

export function textField(call: Call, name: string, longest = 2000): string {
  const value = fields(call)[name];
  if (typeof value !== 'string' || value.trim() === '') return wrong(`"${name}" is missing.`, name);
  return value.length > longest ? wrong(`"${name}" is too long.`, name) : value;
}

/** A text that may be missing or null. */
export function optionalText(call: Call, name: string, longest = 2000): string | undefined {
  return (fields(call)[name] ?? undefined) === undefined ? undefined : textField(call, name, longest);
}

export function flagField(call: Call, name: string): boolean {
  const value = fields(call)[name];
  return typeof value === 'boolean' ? value : wrong(`"${name}" must be true or false.`, name);
}

export function numberField(call: Call, name: string, least: number, most: number): number {
  const value = fields(call)[name];
  if (typeof value !== 'number' || !Number.isFinite(value) || value < least || value > most) {
    return wrong(`"${name}" must be a number from ${least} to ${most}.`, name);
  }
  return value;
}

export function choiceField<Choice extends string>(call: Call, name: string, choices: readonly Choice[]): Choice {
  const value = fields(call)[name];
  return choices.find((choice) => choice === value) ?? wrong(`"${name}" must be one of: ${choices.join(', ')}.`, name);
}

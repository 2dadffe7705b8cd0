import type { Clock } from './clock.ts';

/** What is wrong with a "YYYY-MM-DD" date of birth, as the error code for it. */
export function birthDateProblem(text: string, clock: Clock): 'DOB_INVALID' | 'UNDER_18' | undefined {
  const born = new Date(`${text}T00:00:00Z`);
  const real = /^\d{4}-\d{2}-\d{2}$/.test(text) && !Number.isNaN(born.getTime()) && born.toISOString().startsWith(text);
  if (!real || born.getTime() > clock.now() || born.getUTCFullYear() < 1900) return 'DOB_INVALID';

  const grownUp = new Date(born);
  grownUp.setUTCFullYear(born.getUTCFullYear() + 18);
  return grownUp.getTime() > clock.now() ? 'UNDER_18' : undefined;
}

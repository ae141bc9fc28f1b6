import { isAbortError } from '#transport/failures/errors.ts';
import { reportWithinBudget } from './errorReports.ts';

/** Reports an error that no other code handles. Cancelled work isn't reported. Never throws. */
export function reportUnexpectedError(failure: unknown, level: 'error' | 'fatal' = 'error'): void {
  if (isAbortError(failure)) return;
  const { name, message, stack } = failure instanceof Error ? failure : new Error(String(failure));
  reportWithinBudget(`unexpected:${name}:${message}`, {
    level,
    message: `${name}: ${message}`,
    stack,
  });
}

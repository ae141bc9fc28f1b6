import { sessionGuard } from '#transport/session/generation.ts';
import type * as behaviorAnalytics from './behaviorAnalytics.ts';

type Analytics = typeof behaviorAnalytics;

/** Tells of something when what writes it down has loaded. Not worth a word where that fails. */
function later<Name extends keyof Analytics>(name: Name) {
  return async (...inputs: Parameters<Analytics[Name]>): Promise<void> => {
    const isSameSession = sessionGuard();
    const analytics = await import('./behaviorAnalytics.ts').catch(() => undefined);
    const record = analytics?.[name] as ((...values: unknown[]) => void) | undefined;
    if (isSameSession()) record?.(...inputs);
  };
}

// For stores that are there from the start, of which most users never cause such an event.
export const recordEtagConflictLater = later('recordEtagConflict');
export const recordSuggestionDwellLater = later('recordSuggestionDwell');

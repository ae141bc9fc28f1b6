import { sessionGuard } from '#transport/session/generation.ts';
import type * as behaviorAnalytics from './behaviorAnalytics.ts';

type Analytics = typeof behaviorAnalytics;

/**
 * Returns a function that first loads the analytics module and then records an event. If the module can't be loaded,
 * the event is dropped.
 */
function later<Name extends keyof Analytics>(name: Name) {
  return async (...inputs: Parameters<Analytics[Name]>): Promise<void> => {
    const isSameSession = sessionGuard();
    const analytics = await import('./behaviorAnalytics.ts').catch(() => undefined);
    const record = analytics?.[name] as ((...values: unknown[]) => void) | undefined;
    if (isSameSession()) record?.(...inputs);
  };
}

// For stores that load at the start. Most users never cause these events, so the analytics module is loaded only when
// one occurs.
export const recordEtagConflictLater = later('recordEtagConflict');
export const recordSuggestionDwellLater = later('recordSuggestionDwell');

import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { suggestionEvents, suggestionsApi } from '../suggestions/api.ts';
import type { SuggestionChange } from '../suggestions/events.ts';

/** Listens for changes of suggestions. Changes before the start are not reported. */
export function createSuggestionFollower(
  onChange: (change: SuggestionChange) => Promise<void>,
  session: AbortSignal,
) {
  let running: AbortController | undefined;
  let begun = Promise.resolve();

  function stop(): void {
    running?.abort();
    running = undefined;
  }
  session.addEventListener('abort', stop);

  return {
    stop,

    /**
     * Starts listening. Resolves when the start position in the event stream has been loaded, or when that request has
     * failed.
     */
    start(): Promise<void> {
      if (running) return begun;
      const mine = new AbortController();
      running = mine;
      const { signal } = mine;
      const cursor = suggestionsApi.getSuggestionEventCursor();
      begun = cursor.then(
        () => {},
        () => {},
      );
      cursor
        .then((afterSequence) =>
          suggestionEvents.followSuggestionEvents({ afterSequence, signal, onChange }),
        )
        .catch((failure: unknown) => {
          if (!signal.aborted) reportUnexpectedError(failure);
          if (running === mine) running = undefined;
        });
      return begun;
    },
  };
}

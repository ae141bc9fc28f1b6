import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { suggestionEvents, suggestionsApi } from '../suggestions/api.ts';
import type { SuggestionChange } from '../suggestions/events.ts';

/** Follows what changes among the suggestions, from where the service is at the start. */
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

    /** Ends once every later change will be heard, or once it is certain that none will. */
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

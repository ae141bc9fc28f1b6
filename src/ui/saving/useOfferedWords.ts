import { otherPlace } from './storedDraft.ts';
import { useUnsubmitted } from './useUnsubmitted.ts';

/**
 * Offers unsaved text to a user who leaves the page without pressing the save button of a form. `words` is empty if
 * there is nothing to save. If `asksToStay` is false, the browser doesn't ask before the page is closed.
 */
export const useOfferedWords = (words: string, asksToStay = true) =>
  useUnsubmitted({
    place: otherPlace,
    isChanged: words !== '',
    asksToStay,
    readValue: () => words,
  });

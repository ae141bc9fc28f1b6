import { useUnsubmitted } from './useUnsubmitted.ts';

/**
 * For a form in a window. Who goes to another page, or loses this one, has asked for nothing, but may miss the words:
 * they are offered. Without words there is nothing to miss.
 */
export function useOfferedWords(kind: string, words: string): void {
  useUnsubmitted({
    place: { kind },
    isChanged: words !== '',
    save: async () => 'conflict',
    readValue: () => words,
  });
}

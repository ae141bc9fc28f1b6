import { useUnsubmitted } from './useUnsubmitted.ts';

/**
 * For a form whose button saves. Who goes to another page, or loses this one, has asked for nothing, but may miss the
 * words: they are offered. Without words there is nothing to miss. `forget` says that nobody needs them any more. Nobody
 * is asked to stay for a form that is not `seen`.
 */
export function useOfferedWords(kind: string, words: string, seen = true) {
  const { settle, onDevice, follow, giveUp } = useUnsubmitted({
    place: { kind },
    isChanged: words !== '',
    asksToStay: seen,
    save: async () => 'conflict',
    readValue: () => words,
  });
  return {
    follow,
    giveUp,
    forget() {
      settle(true);
      onDevice.remove();
    },
  };
}

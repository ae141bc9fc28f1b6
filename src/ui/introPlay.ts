// No brand intro plays in this application: whoever waits for one goes on at once.

export const introPlayTest = (): boolean => false;

/** Whether the intro will play once more. */
export const resetIntroPlayed = (): boolean => false;

/** Calls back once the intro has played, which is now. */
export function onIntroPlayed(listener: () => void): () => void {
  listener();
  return () => {};
}

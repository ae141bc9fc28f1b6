/**
 * Returns a reader for data that this page also changes. If `changed` is called while a request is running, its
 * response may be outdated, so the request is repeated.
 */
export function createFreshReads() {
  let changes = 0;
  return {
    changed(): void {
      changes += 1;
    },
    async read<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
      for (;;) {
        const before = changes;
        const answer = await ask();
        if (changes === before) return answer;
      }
    },
  };
}

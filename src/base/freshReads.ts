/**
 * Creates a reader for data that this page also changes. `read` repeats its request if `changed` was called during the
 * request.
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

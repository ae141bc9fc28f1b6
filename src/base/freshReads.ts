/** For what is read and changed here: an answer that was asked for before a change is out of date, and asked for again. */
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

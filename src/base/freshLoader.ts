/** Creates a loader for data that this page also changes. It never returns data from before such a change. */
export function createFreshLoader() {
  let changes = 0;
  return {
    async load<Answer>(request: () => Promise<Answer>): Promise<Answer> {
      for (;;) {
        const before = changes;
        const answer = await request();
        if (changes === before) return answer;
      }
    },
    /** Repeats the running requests. Call this after the page has changed the data. */
    repeatRunning(): void {
      changes += 1;
    },
  };
}

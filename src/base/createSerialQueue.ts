/** Runs work with the same key one after the other. Failed work doesn't stop the queue. */
export function createSerialQueue() {
  const newest = new Map<string, Promise<unknown>>();
  return {
    inTurn<Result>(work: () => Promise<Result>, key = ''): Promise<Result> {
      const before = newest.get(key);
      const mine = before ? before.then(work, work) : work();
      const forget = () => {
        if (newest.get(key) === mine) newest.delete(key);
      };
      newest.set(key, mine);
      mine.then(forget, forget);
      return mine;
    },
    isBusy: (key = ''): boolean => newest.has(key),
  };
}

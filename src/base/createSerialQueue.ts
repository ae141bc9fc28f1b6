/** Lets work on the same thing begin only when the work before it has ended, well or not. */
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

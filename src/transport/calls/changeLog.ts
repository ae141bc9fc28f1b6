/** Whether an item has been changed on this page since a request began. */
export type IsChanged = (id: string) => boolean;

/**
 * Remembers which items have been changed on this page, so that the response to an earlier request doesn't revert the
 * changes.
 */
export function createChangeLog() {
  let changeCount = 0;
  /** The value of `changeCount` after the last change of each item, by id. */
  const lastChanges = new Map<string, number>();

  return {
    /** Call this function at the end of a change, even if its request has failed: the response may have been lost. */
    add(id: string): void {
      changeCount += 1;
      lastChanges.set(id, changeCount);
    },

    /** Returns a function that tells whether an item has been changed since this call. */
    watch(): IsChanged {
      const countBefore = changeCount;
      return (id) => (lastChanges.get(id) ?? 0) > countBefore;
    },
  };
}

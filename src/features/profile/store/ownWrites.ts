/** The changes that were saved or running when a request for the list began. */
export interface WritesSeen {
  revision: number;
  pending: ReadonlySet<string>;
}

/**
 * Remembers which items of a list this client has changed. A response to an earlier request must not revert these
 * changes.
 */
export function createOwnWrites<Item>(idOf: (item: Item) => string) {
  let revision = 0;
  const writtenAt = new Map<string, number>();
  const pending = new Set<string>();

  function touch(id: string): void {
    revision += 1;
    writtenAt.set(id, revision);
  }

  return {
    idOf,
    touch,
    isWriting: (id: string): boolean => pending.has(id),
    see: (): WritesSeen => ({ revision, pending: new Set(pending) }),

    /** Marks an item as being saved. Returns a function that removes the mark. */
    begin(id: string): () => void {
      pending.add(id);
      touch(id);
      return () => {
        pending.delete(id);
        touch(id);
      };
    },

    /**
     * Merges the response `read` into the list `shownItems`. Items that the user has changed since the request keep the
     * user's version.
     */
    merge(
      seen: WritesSeen,
      read: readonly Item[],
      shownItems: readonly Item[],
      isComplete: boolean,
    ): Item[] {
      const isOurs = (item: Item) => {
        const id = idOf(item);
        return seen.pending.has(id) || pending.has(id) || (writtenAt.get(id) ?? 0) > seen.revision;
      };
      const newItems = read.filter((item) => !isOurs(item));
      const merged = isComplete
        ? [...newItems, ...shownItems.filter(isOurs)]
        : [...shownItems, ...newItems];
      return [...new Map(merged.map((item) => [idOf(item), item])).values()];
    },
  };
}

export type OwnWrites<Item> = ReturnType<typeof createOwnWrites<Item>>;

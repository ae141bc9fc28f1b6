/** What was being written when a read began. */
export interface WritesSeen {
  revision: number;
  pending: ReadonlySet<string>;
}

/** Remembers which items of a list this client writes, so that a read which began before does not undo them. */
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

    /** Returns the function that ends the write. */
    begin(id: string): () => void {
      pending.add(id);
      touch(id);
      return () => {
        pending.delete(id);
        touch(id);
      };
    },

    /**
     * Puts what was read over what is held. Items that were written since the read began stay as they are held, or stay
     * away. A complete read also tells which items are gone.
     */
    merge(
      seen: WritesSeen,
      read: readonly Item[],
      held: readonly Item[],
      isComplete: boolean,
    ): Item[] {
      const isOurs = (item: Item) => {
        const id = idOf(item);
        return seen.pending.has(id) || pending.has(id) || (writtenAt.get(id) ?? 0) > seen.revision;
      };
      const news = read.filter((item) => !isOurs(item));
      const merged = isComplete ? [...news, ...held.filter(isOurs)] : [...held, ...news];
      return [...new Map(merged.map((item) => [idOf(item), item])).values()];
    },
  };
}

export type OwnWrites<Item> = ReturnType<typeof createOwnWrites<Item>>;

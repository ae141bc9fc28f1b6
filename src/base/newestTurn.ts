import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';

interface Turns extends DBSchema {
  /** The id of the last turn, by the name of its lock. A turn is one piece of work that `withCrossTabLock` runs. */
  newest: { key: string; value: string };
}

const turns = createDatabase<Turns>({
  name: 'vorlane-turns',
  version: 1,
  upgrade: (database) => void database.createObjectStore('newest'),
});

/** Stores the id of a new turn, and returns the id of the previous turn. */
export const replaceNewest = (name: string, turn: string): Promise<string | undefined> =>
  turns.write(['newest'], async (stores) => {
    const newest = stores.objectStore('newest');
    const last = await newest.get(name);
    await newest.put(turn, name);
    return last;
  });

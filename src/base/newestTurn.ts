import type { DBSchema } from 'idb';
import { createDatabase } from './database.ts';

interface Turns extends DBSchema {
  /** The newest turn by what it was for. */
  newest: { key: string; value: string };
}

const turns = createDatabase<Turns>({
  name: 'vorlane-turns',
  version: 1,
  upgrade: (database) => void database.createObjectStore('newest'),
});

/** Names the turn that has begun, and returns the one before it. */
export const replaceNewest = (name: string, turn: string): Promise<string | undefined> =>
  turns.write(['newest'], async (stores) => {
    const newest = stores.objectStore('newest');
    const last = await newest.get(name);
    await newest.put(turn, name);
    return last;
  });

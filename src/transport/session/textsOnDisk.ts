import type { DBSchema } from 'idb';
import { createDatabase } from '#base/database.ts';
import { sessionDatabase } from './keptSession.ts';

export interface TextOnDisk {
  /** The text's key in local storage. */
  key: string;
  /** Undefined if the text was removed. */
  text?: string;
  at: number;
}

interface Session extends DBSchema {
  texts: { key: string; value: TextOnDisk };
}

const database = createDatabase<Session>({
  name: sessionDatabase,
  version: 3,
  upgrade(opened) {
    // Delete the stores of earlier versions, which held the successor of each token.
    for (const name of opened.objectStoreNames) opened.deleteObjectStore(name);
    opened.createObjectStore('texts', { keyPath: 'key' });
  },
});

export const keep = (text: TextOnDisk): Promise<void> => database.put('texts', text);

export const readAll = (): Promise<TextOnDisk[]> =>
  database.read(['texts'], (stores) => stores.objectStore('texts').getAll());

import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { hasRoomFor } from '#base/hasRoomFor.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { createDatabase } from '#base/database.ts';
import { randomUuid } from '#base/random.ts';
import { hasLastingTabs } from '#hosts/facts.ts';
import { currentUserId, impersonatedUserId } from './currentUser.ts';
import { longestAbsenceMs, ownParts, userRecord } from './userStorage.ts';

interface DraftFile {
  /** Begins with the id of its user and the time at which it was kept: nobody has to read a film to find its owner. */
  id: string;
  name: string;
  lastModified: number;
  blob: Blob;
}

interface DraftFiles extends DBSchema {
  files: { key: string; value: DraftFile };
}

const database = createDatabase<DraftFiles>({
  name: 'vorlane-draft-files',
  version: 1,
  upgrade: (opened) => void opened.createObjectStore('files', { keyPath: 'id' }),
});

/** What was asked for first happens first. */
const { inTurn } = createSerialQueue();

const readIds = (): Promise<string[]> =>
  database.read(['files'], (stores) => stores.objectStore('files').getAllKeys());

const deleteFiles = (ids: readonly string[]): Promise<void> =>
  database.write(['files'], async (stores) => {
    for (const id of ids) await stores.objectStore('files').delete(id);
  });

const ownerOf = (id: string): number => Number.parseInt(id, 10);

const isExpired = (id: string): boolean =>
  Date.now() - Number(/\b\d{13}\b/.exec(id)) > longestAbsenceMs;

interface Shown {
  /** Only in the tab where they were attached, as far as that lasts until its user closes it. */
  inTab?: boolean;
}

const parse = (stored: unknown): string[] | undefined =>
  Array.isArray(stored) ? (stored as string[]) : undefined;

const keptOnDevice = (userId: number, draft: string) =>
  userRecord('draftFiles', parse, { userId, part: draft });

const idsOnDevice = (userId: number): string[] =>
  ownParts('draftFiles', userId).flatMap((part) => keptOnDevice(userId, part).read() ?? []);

/** Each tab has its own files, which come first there; the device has those of the tab where something was changed last. */
const copies = (userId: number, draft: string, { inTab = false }: Shown) => [
  userRecord('draftFiles', parse, { userId, part: draft, inTab: true }),
  ...(inTab && hasLastingTabs() ? [] : [keptOnDevice(userId, draft)]),
];

/** The ids of the files that this page has kept or found. */
const known = new WeakMap<File, string>();
const seen = new Set<string>();
function know(file: File, id: string): void {
  known.set(file, id);
  seen.add(id);
}

/**
 * Keeps the files of something that its user has not sent yet, in place of those before. What is there already stays as
 * it is, and what the device has no room for is left out.
 */
export async function keepDraftFiles(
  draft: string,
  files: readonly File[],
  shown: Shown = {},
): Promise<void> {
  const userId = currentUserId();
  // Of somebody in whose name an administrator acts, no device keeps anything.
  if (userId === undefined || userId === impersonatedUserId()) return;
  await inTurn(async () => {
    const kept = copies(userId, draft, shown);
    const before = kept[0]!.read() ?? [];
    const all = await readIds();
    const next: string[] = [];
    let total = 0;
    for (const blob of files) {
      let id = known.get(blob);
      if (!id || !all.includes(id)) {
        const { name, lastModified, size } = blob;
        if (!(await hasRoomFor(total + size).catch(() => false))) continue;
        total += size;
        id = `${userId} ${Date.now()} ${randomUuid()}`;
        await database.put('files', await withStorable({ id, name, lastModified, blob }));
        know(blob, id);
      }
      next.push(id);
    }
    // What another tab has attached since waits there for a question of its own.
    const isOthers = (id: string) => all.includes(id) && !seen.has(id);
    for (const copy of kept) {
      if (next.length > 0) copy.write(next);
      else if (copy === kept[0] || !copy.read()?.some(isOthers)) copy.remove();
    }
    // A draft may have moved, with its files.
    const wanted = new Set([...new Set(all.map(ownerOf))].flatMap(idsOnDevice));
    for (const id of next) wanted.add(id);
    const isLeft = (id: string) => !wanted.has(id) && (before.includes(id) || isExpired(id));
    await deleteFiles(all.filter(isLeft));
  });
}

/** The files that an earlier page has kept for whoever is signed in. */
export async function readDraftFiles(draft: string, shown: Shown = {}): Promise<File[]> {
  const userId = currentUserId();
  if (userId === undefined) return [];
  const found = await inTurn(async () => {
    const kept = copies(userId, draft, shown);
    const ids = kept.map((copy) => copy.read()).find((each) => each !== undefined) ?? [];
    return database.read(['files'], (stores) =>
      Promise.all(ids.map((id) => stores.objectStore('files').get(id))),
    );
  });
  return found
    .filter((file) => file !== undefined)
    .map(withBlob)
    .map(({ id, name, lastModified, blob }) => {
      const file = new File([blob], name, { type: blob.type, lastModified });
      know(file, id);
      return file;
    });
}

/** For a user who signs out, and may leave the device to somebody else. */
export const forgetDraftFiles = (userId: number): Promise<void> =>
  inTurn(async () => deleteFiles((await readIds()).filter((id) => ownerOf(id) === userId)));

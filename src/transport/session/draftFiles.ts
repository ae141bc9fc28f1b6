import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { hasRoomFor } from '#base/hasRoomFor.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { createDatabase } from '#base/database.ts';
import { randomUuid } from '#base/random.ts';
import { currentUserId, impersonatedUserId } from './currentUser.ts';
import { longestAbsenceMs, ownParts, userRecord } from './userStorage.ts';

interface DraftFile {
  /** Begins with the user's id and the time of storage, so that the owner is known without reading the file. */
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

/** Runs reads and writes one after the other, in the order in which they were requested. */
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
  /**
   * Whether the files are shown only in the tab in which they were attached. On phones, on tablets and in native
   * applications, the next tab shows the files if that tab is lost.
   */
  inTab?: boolean;
}

const parse = (stored: unknown): string[] | undefined =>
  Array.isArray(stored) ? (stored as string[]) : undefined;

const keptOnDevice = (userId: number, draft: string) =>
  userRecord('draftFiles', parse, { userId, part: draft });

const idsOnDevice = (userId: number): string[] =>
  ownParts('draftFiles', userId).flatMap((part) => keptOnDevice(userId, part).read() ?? []);

/**
 * Returns the places where the ids of a draft's files are stored: first this tab, then the device, which all tabs
 * share.
 */
const copies = (userId: number, draft: string, { inTab = false }: Shown) =>
  inTab
    ? [userRecord('noteFiles', parse, { userId, part: draft })]
    : [
        userRecord('draftFiles', parse, { userId, part: draft, inTab: true }),
        keptOnDevice(userId, draft),
      ];

/** The ids of the files that this page has stored or read. */
const idsByFile = new WeakMap<File, string>();
const seen = new Set<string>();
function know(file: File, id: string): void {
  idsByFile.set(file, id);
  seen.add(id);
}

/**
 * Stores the files of an unsent draft in place of its former files. Files that are already stored aren't written again.
 * Files that are too large for the device are left out.
 */
export async function keepDraftFiles(
  draft: string,
  files: readonly File[],
  shown: Shown = {},
): Promise<void> {
  const userId = currentUserId();
  // If an administrator acts as this user, nothing is stored on the administrator's device.
  if (userId === undefined || userId === impersonatedUserId()) return;
  await inTurn(async () => {
    const storedCopies = copies(userId, draft, shown);
    const before = storedCopies[0]!.read() ?? [];
    const all = await readIds();
    const next: string[] = [];
    let total = 0;
    for (const blob of files) {
      let id = idsByFile.get(blob);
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
    // Don't remove the ids of files that another tab has attached to its own question.
    const isOthers = (id: string) => all.includes(id) && !seen.has(id);
    for (const copy of storedCopies) {
      if (next.length > 0) copy.write(next);
      else if (copy === storedCopies[0] || !copy.read()?.some(isOthers)) copy.remove();
    }
    // Keep files that another draft uses.
    const idsInUse = new Set([...new Set(all.map(ownerOf))].flatMap(idsOnDevice));
    for (const id of next) idsInUse.add(id);
    const isLeft = (id: string) => !idsInUse.has(id) && (before.includes(id) || isExpired(id));
    await deleteFiles(all.filter(isLeft));
  });
}

/** Returns the draft's files that an earlier page has stored for the current user. */
export async function readDraftFiles(draft: string, shown: Shown = {}): Promise<File[]> {
  const userId = currentUserId();
  if (userId === undefined) return [];
  const found = await inTurn(async () => {
    const storedCopies = copies(userId, draft, shown);
    const ids = storedCopies.map((copy) => copy.read()).find((each) => each !== undefined) ?? [];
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

/** Deletes all files of a user who signs out, because other people may use the device next. */
export const forgetDraftFiles = (userId: number): Promise<void> =>
  inTurn(async () => deleteFiles((await readIds()).filter((id) => ownerOf(id) === userId)));

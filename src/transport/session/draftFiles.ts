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

const parseIds = (stored: unknown): string[] | undefined =>
  Array.isArray(stored) ? (stored as string[]) : undefined;

const idListOnDevice = (userId: number, draft: string) =>
  userRecord('draftFiles', parseIds, { userId, part: draft });

const idsOnDevice = (userId: number): string[] =>
  ownParts('draftFiles', userId).flatMap((part) => idListOnDevice(userId, part).read() ?? []);

/**
 * Returns the stored lists of the ids of a draft's files: first the list of this tab, then that of the device, which all
 * tabs share. The list `noteFiles` always belongs to a tab, even without `inTab`.
 */
const idListsOf = (userId: number, draft: string, { inTab = false }: Shown) =>
  inTab
    ? [userRecord('noteFiles', parseIds, { userId, part: draft })]
    : [
        userRecord('draftFiles', parseIds, { userId, part: draft, inTab: true }),
        idListOnDevice(userId, draft),
      ];

/** The ids of the files that this page has stored or read. */
const idsByFile = new WeakMap<File, string>();
const idsOfThisPage = new Set<string>();
function rememberId(file: File, id: string): void {
  idsByFile.set(file, id);
  idsOfThisPage.add(id);
}

/**
 * Stores the files that aren't stored yet. Returns the ids of all files, without those that are too large for the
 * device.
 */
async function storeFiles(
  userId: number,
  files: readonly File[],
  storedIds: readonly string[],
): Promise<string[]> {
  const ids: string[] = [];
  let newBytes = 0;
  for (const blob of files) {
    let id = idsByFile.get(blob);
    if (!id || !storedIds.includes(id)) {
      const { name, lastModified, size } = blob;
      if (!(await hasRoomFor(newBytes + size).catch(() => false))) continue;
      newBytes += size;
      id = `${userId} ${Date.now()} ${randomUuid()}`;
      await database.put('files', await withStorable({ id, name, lastModified, blob }));
      rememberId(blob, id);
    }
    ids.push(id);
  }
  return ids;
}

/** Deletes those of the files that no draft on this device uses, if they are `removable` or expired. */
async function deleteUnusedFiles(
  storedIds: readonly string[],
  { used, removable }: { used: readonly string[]; removable: readonly string[] },
): Promise<void> {
  const userIds = new Set(storedIds.map(ownerOf));
  const idsInUse = new Set([...used, ...[...userIds].flatMap(idsOnDevice)]);
  const isUnused = (id: string) => !idsInUse.has(id) && (removable.includes(id) || isExpired(id));
  await deleteFiles(storedIds.filter(isUnused));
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
    const idLists = idListsOf(userId, draft, shown);
    const formerIds = idLists[0]!.read() ?? [];
    const storedIds = await readIds();
    const ids = await storeFiles(userId, files, storedIds);
    // Don't remove the ids of files that another tab has attached to its own question.
    const isOfOtherTab = (id: string) => storedIds.includes(id) && !idsOfThisPage.has(id);
    for (const list of idLists) {
      if (ids.length > 0) list.write(ids);
      else if (list === idLists[0] || !list.read()?.some(isOfOtherTab)) list.remove();
    }
    // Only now, because the lists tell which files are in use.
    await deleteUnusedFiles(storedIds, { used: ids, removable: formerIds });
  });
}

/** Returns the draft's files that an earlier page has stored for the current user. */
export async function readDraftFiles(draft: string, shown: Shown = {}): Promise<File[]> {
  const userId = currentUserId();
  if (userId === undefined) return [];
  const found = await inTurn(async () => {
    const idLists = idListsOf(userId, draft, shown);
    const ids = idLists.map((list) => list.read()).find((each) => each !== undefined) ?? [];
    return database.read(['files'], (stores) =>
      Promise.all(ids.map((id) => stores.objectStore('files').get(id))),
    );
  });
  return found
    .filter((file) => file !== undefined)
    .map(withBlob)
    .map(({ id, name, lastModified, blob }) => {
      const file = new File([blob], name, { type: blob.type, lastModified });
      rememberId(file, id);
      return file;
    });
}

/** Deletes all files of a user who signs out, because other people may use the device next. */
export const forgetDraftFiles = (userId: number): Promise<void> =>
  inTurn(async () => deleteFiles((await readIds()).filter((id) => ownerOf(id) === userId)));

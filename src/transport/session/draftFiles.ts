import type { DBSchema } from 'idb';
import { withBlob, withStorable } from '#base/blobStorage.ts';
import { hasRoomFor } from '#base/hasRoomFor.ts';
import { createDatabase } from '#base/database.ts';
import { randomUuid } from '#base/random.ts';
import { storedText } from '#base/stored.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { currentUserId, impersonatedUserId } from './currentUser.ts';
import { longestAbsence } from './userStorage.ts';

interface DraftFile {
  /** They are read in the order of their ids. */
  id: string;
  userId: number;
  /** What it is attached to, in which tab. */
  place: string;
  name: string;
  lastModified: number;
  keptAt: number;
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

/** Two tabs write two drafts. */
function placeInTab(place: string): string {
  const tab = storedText('vorlane.draftFilesTab', () => window.sessionStorage);
  const id = tab.read() ?? randomUuid();
  tab.write(id);
  return `${id} ${place}`;
}

/** What was asked for first happens first. */
let last: Promise<unknown> = Promise.resolve();
function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const turn = last.then(work);
  last = turn.catch(() => {});
  return turn;
}

const readAll = () =>
  database.read(['files'], (transaction) => transaction.objectStore('files').getAll());

const replaceFiles = (isReplaced: (file: DraftFile) => boolean, next: readonly DraftFile[] = []) =>
  database.write(['files'], async (transaction) => {
    const files = transaction.objectStore('files');
    for (const known of await files.getAll()) if (isReplaced(known)) await files.delete(known.id);
    for (const file of next) await files.put(file);
  });

const isSameFile = (kept: DraftFile, file: File): boolean =>
  kept.name === file.name &&
  kept.lastModified === file.lastModified &&
  withBlob(kept).blob.size === file.size;

/**
 * Keeps the files of something that its user has not sent yet, in place of those before. What is there already stays as
 * it is, and what the device has no room for is left out.
 */
export async function keepDraftFiles(draft: string, files: readonly File[]): Promise<void> {
  const userId = currentUserId();
  // Of somebody in whose name an administrator acts, no device keeps anything.
  if (userId === undefined || userId === impersonatedUserId()) return;
  const place = placeInTab(draft);
  const isOfDraft = (file: DraftFile) => file.userId === userId && file.place === place;
  await inTurn(async () => {
    const before = (await readAll()).filter(isOfDraft);
    const keptAt = Date.now();
    const staying = new Set<string>();
    const added: DraftFile[] = [];
    let total = 0;
    for (const [index, blob] of files.entries()) {
      const known = before.find((each) => !staying.has(each.id) && isSameFile(each, blob));
      if (known) {
        staying.add(known.id);
        continue;
      }
      const { name, lastModified, size } = blob;
      if (!(await hasRoomFor(total + size).catch(() => false))) continue;
      total += size;
      const id = `${userId} ${place} ${keptAt} ${twoDigits(index)}`;
      added.push(await withStorable({ id, userId, place, name, lastModified, keptAt, blob }));
    }
    await replaceFiles(
      (file) => (isOfDraft(file) ? !staying.has(file.id) : keptAt - file.keptAt > longestAbsence),
      added,
    );
  });
}

/** The files that an earlier page of this tab has kept for whoever is signed in. */
export async function readDraftFiles(draft: string): Promise<File[]> {
  const userId = currentUserId();
  const place = placeInTab(draft);
  const all = await inTurn(readAll);
  return all
    .filter((file) => file.userId === userId && file.place === place)
    .map(withBlob)
    .map(
      ({ name, lastModified, blob }) => new File([blob], name, { type: blob.type, lastModified }),
    );
}

/** For a user who signs out, and may leave the device to somebody else. */
export const forgetDraftFiles = (userId: number): Promise<void> =>
  inTurn(() => replaceFiles((file) => file.userId === userId));

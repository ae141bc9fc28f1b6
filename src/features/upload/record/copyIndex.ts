import { isId } from '#base/isId.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { never } from './copy.ts';

/** Tells whether a moment has a copy here without opening the database. */
interface CopyIndexEntry {
  recoveryId: string;
  ownerId: number;
  momentId?: number;
  expiresAt: number;
  /** The copy could not be deleted; nobody shall be offered it again. */
  deletePending: boolean;
}

const isEntry = (value: unknown): value is CopyIndexEntry =>
  isRecord(value) &&
  typeof value.recoveryId === 'string' &&
  value.recoveryId !== '' &&
  (value.ownerId === 0 || isId(value.ownerId)) &&
  (value.momentId === undefined || isId(value.momentId)) &&
  Number.isFinite(value.expiresAt);

const key = 'vorlane.recording-recovery.jobs.v2';
const stored = storedRecord(key, (entries) =>
  Array.isArray(entries) ? entries.filter(isEntry) : [],
);

function write(entries: CopyIndexEntry[]): void {
  if (entries.length > 0) stored.write(entries);
  else stored.remove();
}

export const readCopyIndex = stored.read;

/** Calls back whenever another window has stored a copy, or sent one. */
export const onCopiesElsewhere = (listener: () => void): void =>
  globalThis.addEventListener?.('storage', (event) => {
    if ((event as StorageEvent).key === key) listener();
  });

type Indexed = Pick<CopyIndexEntry, 'recoveryId' | 'ownerId' | 'momentId'>;

export function indexCopy({ recoveryId, ownerId, momentId }: Indexed, deletePending = false): void {
  const entry = { recoveryId, ownerId, momentId, expiresAt: never, deletePending };
  write([...stored.read().filter((each) => each.recoveryId !== recoveryId), entry]);
}

export const forgetCopy = (recoveryId: string): void =>
  write(stored.read().filter((entry) => entry.recoveryId !== recoveryId));

/** Drops the entries of copies that are gone. */
export const keepIndexed = (ids: ReadonlySet<string>): void =>
  write(stored.read().filter((entry) => entry.deletePending || ids.has(entry.recoveryId)));

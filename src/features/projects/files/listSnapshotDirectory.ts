import { currentLocale } from '#i18n/languages.ts';
import type { SnapshotFileRecord } from '../snapshotRecords.ts';

export interface ProjectFileEntry {
  path: string;
  isDir: boolean;
  /** 0 for folders. */
  sizeBytes: number;
  /** Time in milliseconds since the epoch. A folder has the time of its newest file. */
  modifiedAt: number;
}

/** Returns the content of a folder in the cloud. Subfolders come first. */
export function listSnapshotDirectory(
  files: Pick<SnapshotFileRecord, 'path' | 'size_bytes' | 'updated_at'>[],
  folder: string,
): ProjectFileEntry[] {
  const prefix = folder && `${folder}/`;
  const folders = new Map<string, ProjectFileEntry>();
  const own: ProjectFileEntry[] = [];
  for (const { path, size_bytes, updated_at } of files) {
    if (!path.startsWith(prefix)) continue;
    const modifiedAt = Date.parse(updated_at ?? '') || 0;
    const end = path.indexOf('/', prefix.length);
    if (end < 0) {
      own.push({ path, isDir: false, sizeBytes: size_bytes, modifiedAt });
      continue;
    }
    const inner = path.slice(0, end);
    const newest = Math.max(modifiedAt, folders.get(inner)?.modifiedAt ?? 0);
    folders.set(inner, { path: inner, isDir: true, sizeBytes: 0, modifiedAt: newest });
  }
  const { compare } = new Intl.Collator(currentLocale());
  const byPath = (one: ProjectFileEntry, other: ProjectFileEntry) => compare(one.path, other.path);
  return [...[...folders.values()].toSorted(byPath), ...own.toSorted(byPath)];
}

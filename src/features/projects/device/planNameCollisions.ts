import type { LocalFailureName } from './localTools.ts';
import { foldersAbove, looseName } from './sameName.ts';

interface NameCollisions {
  /** Whether a file must be deleted before the new files arrive, because a new file needs its name. */
  mustGoFirst: (path: string) => boolean;
  /** Whether a file could not be written because another file has the same name on this disk. */
  hasCollided: (path: string, failure: LocalFailureName) => boolean;
  /** Returns the folder in a path whose name is taken by a file. Undefined if there is none. */
  blockedAt: (path: string) => string | undefined;
}

/**
 * Finds files whose names collide, for example because the disk ignores case, or because a file and a folder have the
 * same name.
 */
export function planNameCollisions(
  arriving: readonly string[],
  present: Iterable<string>,
): NameCollisions {
  const arrivingNames = new Set(arriving.map(looseName));
  const foldersToCome = new Set([...arrivingNames].flatMap(foldersAbove));
  const counts = new Map<string, number>();
  for (const name of [...new Set([...present, ...arriving])].map(looseName))
    counts.set(name, (counts.get(name) ?? 0) + 1);
  const folders = new Set([...counts.keys()].flatMap(foldersAbove));
  const blockedAt = (path: string) =>
    foldersAbove(path).find((folder) => counts.has(looseName(folder)));

  return {
    mustGoFirst(path) {
      const name = looseName(path);
      const isReplaced = [name, ...foldersAbove(name)].some((each) => arrivingNames.has(each));
      return isReplaced || foldersToCome.has(name);
    },
    hasCollided(path, failure) {
      const name = looseName(path);
      // If a file and a folder collide, the error differs from disk to disk. So check the names instead of the error.
      if (folders.has(name) || blockedAt(path)) return true;
      return failure === 'conflict' && counts.get(name)! > 1;
    },
    blockedAt,
  };
}

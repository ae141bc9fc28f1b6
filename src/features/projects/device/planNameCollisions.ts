import type { LocalFailureName } from './localTools.ts';
import { foldersAbove, looseName } from './sameName.ts';

interface Room {
  /** Whether a file that goes must go first. */
  makesRoom: (path: string) => boolean;
  /** Whether a file has failed to arrive because another one has its name. */
  lacksRoom: (path: string, failure: LocalFailureName) => boolean;
  /** The folder above a path whose name a file has. */
  blockedAt: (path: string) => string | undefined;
}

/**
 * Some disks have no room for a file beside another one whose name differs in capitals or accents only, and none has for
 * a file and a folder of the same name.
 */
export function planNameCollisions(arriving: readonly string[], present: Iterable<string>): Room {
  const comers = new Set(arriving.map(looseName));
  const foldersToCome = new Set([...comers].flatMap(foldersAbove));
  const counts = new Map<string, number>();
  for (const name of [...new Set([...present, ...arriving])].map(looseName))
    counts.set(name, (counts.get(name) ?? 0) + 1);
  const folders = new Set([...counts.keys()].flatMap(foldersAbove));
  const blockedAt = (path: string) =>
    foldersAbove(path).find((folder) => counts.has(looseName(folder)));

  return {
    makesRoom(path) {
      const name = looseName(path);
      const isReplaced = [name, ...foldersAbove(name)].some((each) => comers.has(each));
      return isReplaced || foldersToCome.has(name);
    },
    lacksRoom(path, failure) {
      const name = looseName(path);
      // Each disk has its own words for a file where it has a folder, or needs one.
      if (folders.has(name) || blockedAt(path)) return true;
      return failure === 'conflict' && counts.get(name)! > 1;
    },
    blockedAt,
  };
}

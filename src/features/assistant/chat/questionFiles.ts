import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { ownParts } from '#transport/session/userStorage.ts';

const prefix = 'question ';

/** Stores the files of unsent questions, by the places that `unsentQuestions` gives to the questions. */
export function questionFiles() {
  /** The places with files of an earlier page that no thread has taken yet. */
  let left = new Set<string>();
  /** The places whose stored files have been read or removed. Later files there come from this page. */
  const emptied = new Set<string>();

  // Ignore a failure, because the user can still send the files.
  const keep = (place: string, files: readonly File[]): void =>
    void keepDraftFiles(prefix + place, files).catch(() => {});

  /** Returns the stored files of a place. Returns them only once, because the page then has them itself. */
  async function take(place: string): Promise<File[]> {
    if (emptied.has(place)) return [];
    emptied.add(place);
    left.delete(place);
    return readDraftFiles(prefix + place).catch(() => []);
  }

  return {
    /** Finds the files of an earlier page. Must be called before this page stores its own. */
    findLeft(userId: number): void {
      const names = ownParts('draftFiles', userId).filter((name) => name.startsWith(prefix));
      left = new Set(names.map((name) => name.slice(prefix.length)));
    },
    placesLeft: (): string[] => [...left],
    take,
    /** Replaces the stored files of a place. */
    keep,
    async forget(place: string): Promise<void> {
      // Read the files first, because `keepDraftFiles` spares files that this page has never read.
      await take(place);
      keep(place, []);
    },
  };
}

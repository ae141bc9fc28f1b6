import { outcomeOf, type SaveValue, type SaveOutcome } from './autosave.ts';

/** Something that several people write. A `Version` is how it was at one time, a `Change` is what is sent. */
export interface SharedWriting<Version, Change> {
  /** How it was when the writing began. */
  opened: Version;
  /**
   * What brings a text into a version. Fails where the text cannot be stored, and gives nothing where others have changed
   * the same words.
   */
  changeFor: (version: Version, text: string) => Change | undefined;
  send: (change: Change, version: Version) => Promise<Version>;
  /** How it is now, if somebody has changed it. Nothing where the save failed for another reason, or nobody can tell. */
  readNewer: (version: Version, failure: unknown) => Promise<Version | undefined>;
  /** Whether a newer version is what this change has made. */
  isMadeBy: (change: Change, newer: Version, version: Version) => boolean;
  /** Where to go on from when others have written elsewhere; nothing when they have changed the same words. */
  goOnFrom: (newer: Version, version: Version, text: string) => Version | undefined;
  onConflict?: (version: Version, newer: Version) => void;
}

/**
 * Saves a text again and again, each time on top of the save before. An answer that was lost is no conflict, and neither
 * are other people's changes to other words.
 */
export function saveBesideOthers<Version, Change>({
  opened,
  changeFor,
  send,
  readNewer,
  isMadeBy,
  goOnFrom,
  onConflict,
}: SharedWriting<Version, Change>): SaveValue {
  let current = opened;
  /** What was sent since the last answer: it may have been saved all the same. */
  let unanswered: Change[] = [];

  function take(version: Version): void {
    current = version;
    unanswered = [];
  }

  function refuse(newer: Version): SaveOutcome {
    onConflict?.(current, newer);
    return 'conflict';
  }

  return async function save(text): Promise<SaveOutcome> {
    const change = changeFor(current, text);
    if (change === undefined) return refuse(current);
    unanswered.push(change);
    try {
      take(await send(change, current));
      return 'saved';
    } catch (failure) {
      const newer = await readNewer(current, failure).catch(() => undefined);
      if (!newer) return outcomeOf(failure);
      const isOurs = unanswered.some((each) => isMadeBy(each, newer, current));
      const next = isOurs ? newer : goOnFrom(newer, current, text);
      if (!next) return refuse(newer);
      take(next);
      return save(text);
    }
  };
}

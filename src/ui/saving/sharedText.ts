import { randomUuid } from '#base/random.ts';
import type { SaveOutcome, StoredValue } from './autosave.ts';

/** A text that several people write. A `Version` is how it was at one time, a `Change` is what is sent. */
interface SharedText<Version, Change> {
  /** How it was when the writing began. */
  opened: Version;
  changeFor: (version: Version, text: string) => Change;
  /** Asked again with the same `key`, the service answers what it did the first time. */
  send: (change: Change, version: Version, key: string) => Promise<Version>;
  /** Whether somebody else was faster. */
  isOutdated: (failure: unknown) => boolean;
  /** Reads it as it is now; nothing where somebody has deleted it. */
  readNewest: () => Promise<{ version: Version; text: string } | undefined>;
}

/** What an autosave needs to save a text, each time on top of what others have made of it. */
export function shareText<Version, Change>({
  opened,
  changeFor,
  send,
  isOutdated,
  readNewest,
}: SharedText<Version, Change>) {
  interface Sending {
    text: string;
    change: Change;
    key: string;
  }
  let known = opened;
  /** What nobody has answered. One of it may be saved all the same: it all went out from the same version. */
  let unanswered: Sending[] = [];

  async function isSaved({ change, key }: Sending): Promise<boolean> {
    try {
      known = await send(change, known, key);
      unanswered = [];
      return true;
    } catch (failure) {
      if (isOutdated(failure)) return false;
      throw failure;
    }
  }

  async function readOthers(): Promise<StoredValue | undefined> {
    const newest = await readNewest();
    if (!newest) return undefined;
    known = newest.version;
    return { stored: newest.text, isOwn: false };
  }

  async function save(text: string): Promise<SaveOutcome | StoredValue> {
    const sending = { text, change: changeFor(known, text), key: randomUuid() };
    const earlier = unanswered;
    unanswered = [...earlier, sending];
    if (await isSaved(sending)) return 'saved';
    for (const each of earlier) if (await isSaved(each)) return { stored: each.text, isOwn: true };
    unanswered = [];
    try {
      return (await readOthers()) ?? 'conflict';
    } catch {
      return 'error';
    }
  }
  return { save, readOthers, latest: () => known };
}

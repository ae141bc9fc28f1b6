import { randomUuid } from '#base/random.ts';
import type { SaveOutcome, StoredValue } from './autosave.ts';

/** A text that several people write. A `Version` is how it was at one time, a `Change` is what is sent. */
interface SharedText<Version, Change> {
  /** How it was when the writing began. */
  opened: Version;
  /** Nothing where somebody has deleted it. */
  textOf: (version: Version) => string | undefined;
  /** One more with every change. */
  revisionOf: (version: Version) => number;
  changeFor: (version: Version, text: string) => Change;
  /** Asked again with the same `key`, the service does nothing more, and answers how the text is by then, if it can. */
  send: (change: Change, version: Version, key: string) => Promise<Version>;
  /** Whether somebody else was faster. */
  isOutdated: (failure: unknown) => boolean;
  /** Reads it as it is now, if it still is. */
  readNewest: (signal?: AbortSignal) => Promise<Version | null | undefined>;
}

/** What an autosave needs to save a text, each time on top of what others have made of it. */
export function createSharedTextSaver<Version, Change>({
  opened,
  textOf,
  revisionOf,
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
  let known = { version: opened, text: textOf(opened) ?? '' };
  /** What the words that are saved next are written over. */
  let basis = opened;
  /** What nobody has answered, the newest first. One of it may be saved all the same. */
  let unanswered: Sending[] = [];
  /** All that went out from the same version. */
  let sent: string[] = [];

  /** Nothing where somebody else was faster. */
  async function sendOnce({ change, key }: Sending): Promise<Version | undefined> {
    try {
      return await send(change, basis, key);
    } catch (failure) {
      if (isOutdated(failure)) return undefined;
      throw failure;
    }
  }

  /** Nothing where others have left the text alone. */
  async function readChanges(signal?: AbortSignal): Promise<StoredValue | undefined> {
    const before = known.text;
    const version = await readNewest(signal);
    const text = version ? textOf(version) : undefined;
    if (version && text !== undefined) known = { version, text };
    return known.text === before ? undefined : { stored: known.text, isOwn: false };
  }

  async function save(text: string): Promise<SaveOutcome | StoredValue> {
    if (text === known.text && sent.length === 0) return 'saved';
    basis = known.version;
    const sending = { text, change: changeFor(basis, text), key: randomUuid() };
    sent.push(text);
    unanswered = [sending, ...unanswered];
    for (const each of unanswered) {
      const answer = await sendOnce(each);
      unanswered = unanswered.filter((other) => other !== each);
      if (!answer) continue;
      // Where others have gone on from there already, the next save is to find out.
      const isNext = revisionOf(answer) === revisionOf(basis) + 1;
      if (isNext) basis = answer;
      known = { version: basis, text: (isNext ? textOf(answer) : undefined) ?? each.text };
      [unanswered, sent] = [[], []];
      return each === sending ? 'saved' : { stored: each.text, isOwn: true };
    }
    const newest = await readChanges().catch(() => 'error' as const);
    if (newest === 'error') return newest;
    // Not every service knows the keys.
    const isOwn = newest !== undefined && sent.includes(newest.stored);
    sent = [];
    if (newest) return { ...newest, isOwn };
    const isNewer = revisionOf(known.version) > revisionOf(basis);
    // Others have changed something beside it, or have deleted it.
    return isNewer ? save(text) : 'conflict';
  }
  return { save, readChanges, basis: () => revisionOf(basis), known: () => known };
}

export type SharedTextSaver = ReturnType<typeof createSharedTextSaver>;

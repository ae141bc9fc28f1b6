import { randomUuid } from '#base/random.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import type { StoredValue } from './storedBase.ts';

/**
 * A text that several people write. A `Version` is a stored version of the text. A `Change` is the data that is sent to
 * change it.
 */
interface SharedText<Version, Change> {
  /** The version that was opened in the editor. */
  opened: Version;
  /** Returns undefined if the text has been deleted. */
  textOf: (version: Version) => string | undefined;
  /** Returns a number that rises by one with each change. */
  revisionOf: (version: Version) => number;
  changeFor: (version: Version, text: string) => Change;
  /** Sends a change, and resolves to the stored version. The service applies changes with the same `key` only once. */
  send: (change: Change, version: Version, key: string) => Promise<Version>;
  /** Whether a request has failed because another user has saved a newer version. */
  isOutdated: (failure: unknown) => boolean;
  /** Loads the newest version. Resolves to null or undefined if the text has been deleted. */
  readNewest: (signal?: AbortSignal) => Promise<Version | null | undefined>;
  /**
   * Returns the newest version that the page knows. If another editor on the page has saved this version, the next
   * change is based on it. Otherwise, the service would refuse that change at first.
   */
  latest?: () => Version | undefined;
}

/**
 * Returns the functions with which `createAutosave` saves a text that several people write. Each change is based on the
 * newest known version.
 */
export function createSharedTextSaver<Version, Change>({
  opened,
  textOf,
  revisionOf,
  changeFor,
  send,
  isOutdated,
  readNewest,
  latest,
}: SharedText<Version, Change>) {
  interface Sending {
    text: string;
    change: Change;
    key: string;
  }
  let known = { version: opened, text: textOf(opened) ?? '' };
  /** The version on which the next change is based. */
  let basis = opened;
  /** Changes that got no response, the newest first. The service may have saved one of them. */
  let unanswered: Sending[] = [];
  /** Texts that were sent since the service last returned the stored text. */
  let sent: string[] = [];

  /** Returns undefined if another user has saved a newer version. */
  async function sendOnce({ change, key }: Sending): Promise<Version | undefined> {
    try {
      return await send(change, basis, key);
    } catch (failure) {
      if (isOutdated(failure)) return undefined;
      throw failure;
    }
  }

  /** Bases the next change on a newer version. Returns undefined if that version has the same text. */
  function follow(version: Version | null | undefined): StoredValue | undefined {
    const before = known.text;
    const text = version ? textOf(version) : undefined;
    if (version && text !== undefined) known = { version, text };
    return known.text === before ? undefined : { stored: known.text, isOwn: false };
  }

  /** Returns undefined if no other user has changed the text. */
  const readChanges = async (signal?: AbortSignal) => follow(await readNewest(signal));

  function followPage(): StoredValue | undefined {
    // After a lost response, the newest version may contain a text that was sent from here, so let `save` compare them.
    const version = sent.length === 0 ? latest?.() : undefined;
    const isNewer = version && revisionOf(version) > revisionOf(known.version);
    return isNewer ? follow(version) : undefined;
  }

  async function save(text: string): Promise<SaveOutcome | StoredValue> {
    const changed = followPage();
    if (changed) return changed;
    if (text === known.text && sent.length === 0) return 'saved';
    basis = known.version;
    const sending = { text, change: changeFor(basis, text), key: randomUuid() };
    sent.push(text);
    unanswered = [sending, ...unanswered];
    for (const each of unanswered) {
      const answer = await sendOnce(each);
      unanswered = unanswered.filter((other) => other !== each);
      if (!answer) continue;
      // If another user has saved a version in between, keep the old `basis`, so that the next save notices their
      // changes.
      const isNext = revisionOf(answer) === revisionOf(basis) + 1;
      if (isNext) basis = answer;
      known = { version: basis, text: (isNext ? textOf(answer) : undefined) ?? each.text };
      [unanswered, sent] = [[], []];
      return each === sending ? 'saved' : { stored: each.text, isOwn: true };
    }
    const newest = await readChanges().catch(() => 'error' as const);
    if (newest === 'error') return newest;
    // Not every service supports `key`. If the stored text was sent from here, the earlier request was successful.
    const isOwn = newest !== undefined && sent.includes(newest.stored);
    sent = [];
    if (newest) return { ...newest, isOwn };
    const isNewer = revisionOf(known.version) > revisionOf(basis);
    // If the revision is newer but the text is the same, another user has changed something else, so save again.
    // Otherwise, the text has been deleted.
    return isNewer ? save(text) : 'conflict';
  }
  return { save, readChanges, basis: () => revisionOf(basis), known: () => known };
}

export type SharedTextSaver = ReturnType<typeof createSharedTextSaver>;

import { isSameJson } from '#base/isSameJson.ts';
import { randomUuid } from '#base/random.ts';
import type { SaveOutcome } from './saveOutcome.ts';
import type { StoredValue } from './storedBase.ts';

/**
 * A value that several people edit, such as a text. A `Version` is what the service stores, and contains the value. A
 * `Change` is the data that is sent to change it.
 */
interface SharedValue<Version, Value, Change> {
  /** The version that was opened in the editor, and that contains the value. */
  opened: Version;
  /** Returns undefined if the value has been deleted. The result is kept, so it must not be changed later. */
  valueOf: (version: Version) => Value | undefined;
  /** Returns a number that rises by one with each change. */
  revisionOf: (version: Version) => number;
  changeFor: (version: Version, value: Value) => Change;
  /** Sends a change, and resolves to the stored version. The service applies changes with the same `key` only once. */
  send: (change: Change, version: Version, key: string) => Promise<Version>;
  /** Whether a request has failed because another user has saved a newer version. */
  isOutdated: (failure: unknown) => boolean;
  /** Loads the newest version. Resolves to null or undefined if the value has been deleted. */
  readNewest: (signal?: AbortSignal) => Promise<Version | null | undefined>;
  /**
   * Returns the newest version that the page knows. If another editor on the page has saved this version, the next
   * change is based on it. Otherwise, the service would refuse that change at first.
   */
  latest?: () => Version | undefined;
}

/**
 * Returns the functions that save a value that several people edit. Each change is based on the newest known version.
 * `createAutosave` can use them if the value is a text.
 */
export function createSharedSaver<Version, Value, Change>({
  opened,
  valueOf,
  revisionOf,
  changeFor,
  send,
  isOutdated,
  readNewest,
  latest,
}: SharedValue<Version, Value, Change>) {
  interface Sending {
    value: Value;
    change: Change;
    key: string;
  }
  let known: { version: Version; value: Value } = { version: opened, value: valueOf(opened)! };
  /** The version on which the next change is based. */
  let basis = opened;
  /** Changes that got no response, the newest first. The service may have saved one of them. */
  let unanswered: Sending[] = [];
  /** Values that were sent since the service last returned the stored value. */
  let sent: Value[] = [];

  /** Returns undefined if another user has saved a newer version. */
  async function sendOnce({ change, key }: Sending): Promise<Version | undefined> {
    try {
      return await send(change, basis, key);
    } catch (failure) {
      if (isOutdated(failure)) return undefined;
      throw failure;
    }
  }

  /** Bases the next change on a newer version. Returns undefined if that version has the same value. */
  function follow(version: Version | null | undefined): StoredValue<Value> | undefined {
    const before = known.value;
    const value = version ? valueOf(version) : undefined;
    if (version && value !== undefined) known = { version, value };
    return isSameJson(known.value, before) ? undefined : { stored: known.value, isOwn: false };
  }

  /** Returns undefined if no other user has changed the value. */
  const readChanges = async (signal?: AbortSignal) => follow(await readNewest(signal));

  function followPage(): StoredValue<Value> | undefined {
    // After a lost response, the newest version may contain a value that was sent from here, so let `save` compare them.
    const version = sent.length === 0 ? latest?.() : undefined;
    const isNewer = version && revisionOf(version) > revisionOf(known.version);
    return isNewer ? follow(version) : undefined;
  }

  async function save(value: Value): Promise<SaveOutcome | StoredValue<Value>> {
    const changed = followPage();
    if (changed) return changed;
    if (sent.length === 0 && isSameJson(value, known.value)) return 'saved';
    basis = known.version;
    const sending = { value, change: changeFor(basis, value), key: randomUuid() };
    sent.push(value);
    unanswered = [sending, ...unanswered];
    for (const each of unanswered) {
      const answer = await sendOnce(each);
      unanswered = unanswered.filter((other) => other !== each);
      if (!answer) continue;
      // If another user has saved a version in between, keep the old `basis`, so that the next save notices their
      // changes.
      const isNext = revisionOf(answer) === revisionOf(basis) + 1;
      if (isNext) basis = answer;
      known = { version: basis, value: (isNext ? valueOf(answer) : undefined) ?? each.value };
      [unanswered, sent] = [[], []];
      return each === sending ? 'saved' : { stored: each.value, isOwn: true };
    }
    const newest = await readChanges().catch(() => 'error' as const);
    if (newest === 'error') return newest;
    // Not every service supports `key`. If the stored value was sent from here, the earlier request was successful.
    const isOwn = newest !== undefined && sent.some((each) => isSameJson(each, newest.stored));
    sent = [];
    if (newest) return { ...newest, isOwn };
    const isNewer = revisionOf(known.version) > revisionOf(basis);
    // If the revision is newer but the value is the same, another user has changed something else, so save again.
    // Otherwise, the value has been deleted.
    return isNewer ? save(value) : 'conflict';
  }
  return { save, readChanges, basis: () => revisionOf(basis), known: () => known };
}

import { isSameJson } from '#base/isSameJson.ts';
import { randomUuid } from '#base/random.ts';
import type { SaveOutcome } from './saveOutcome.ts';

/** A value that several people edit, such as a text. A `Version` is what the service stores, and contains the value. */
interface SharedValue<Version, Value> {
  /** The version that was opened in the editor. */
  opened: Version;
  /** Returns undefined if the value has been deleted. */
  valueOf: (version: Version) => Value | undefined;
  /** Returns a number that rises by one with each change. */
  revisionOf: (version: Version) => number;
  /**
   * Merges the user's changes (`mine`) with those of another person (`theirs`). Returns undefined if there is a conflict.
   * Without this function, each change by another person is a conflict.
   */
  merge?: (before: Value, mine: Value, theirs: Value) => Value | undefined;
  /**
   * Replaces the value in a version, and resolves to the stored version. The service applies changes with the same `key`
   * only once.
   */
  send: (value: Value, version: Version, key: string) => Promise<Version>;
  /** Whether a request has failed because the service has a newer version. */
  isOutdated: (failure: unknown) => boolean;
  /** Loads the newest version. Resolves to null if the value has been deleted. */
  readNewest: () => Promise<Version | null>;
  /**
   * Returns the newest version that the page knows. If another editor on the page has saved this version, the next
   * change is based on it. Otherwise, the service would refuse that change at first.
   */
  latest?: () => Version;
}

/**
 * Returns the functions that save a value that several people edit. Changes by other people are merged into the value
 * before it is sent, but the editor doesn't show them.
 */
export function createSharedSaver<Version, Value>({
  opened,
  valueOf,
  revisionOf,
  merge = () => undefined,
  send,
  isOutdated,
  readNewest,
  latest,
}: SharedValue<Version, Value>) {
  interface Sending {
    /** The value of the editor. */
    value: Value;
    /** The same value with the changes by other people. */
    merged: Value;
    /** The version to which the changes are applied. */
    version: Version;
    key: string;
  }
  const first = valueOf(opened) as Value;
  /** The last save. `stored` is the version that contains the merged value. */
  let last = { value: first, merged: first, stored: opened };
  let newest = opened;
  /** Requests that got no response, the newest first. The service may have applied one of them. */
  let unanswered: Sending[] = [];

  function mergeChanged(before: Value, mine: Value, theirs: Value): Value | undefined {
    if (isSameJson(theirs, before) || isSameJson(theirs, mine)) return mine;
    return isSameJson(mine, before) ? theirs : merge(before, mine, theirs);
  }

  /** Merges the editor's value with the changes by other people in a version. Returns undefined if there is a conflict. */
  function mergeWith(version: Version, value: Value): Value | undefined {
    const stored = valueOf(version);
    // The editor doesn't show the changes that earlier saves have merged, so add them first.
    const mine = mergeChanged(last.value, value, last.merged);
    if (stored === undefined || mine === undefined) return undefined;
    return mergeChanged(valueOf(last.stored)!, mine, stored);
  }

  /** Returns undefined if the service has a newer version. */
  async function sendOnce({ merged, version, key }: Sending): Promise<Version | undefined> {
    try {
      return await send(merged, version, key);
    } catch (failure) {
      if (isOutdated(failure)) return undefined;
      throw failure;
    }
  }

  async function save(value: Value): Promise<SaveOutcome> {
    // After a lost response, the newest version may contain a value that was sent from here, so repeat the request first.
    const shown = unanswered.length === 0 ? latest?.() : undefined;
    if (shown && revisionOf(shown) > revisionOf(newest)) newest = shown;
    const merged = mergeWith(newest, value);
    if (merged === undefined) return 'conflict';
    if (unanswered.length === 0 && isSameJson(merged, valueOf(newest))) {
      last = { value, merged, stored: newest };
      return 'saved';
    }
    const sending = { value, merged, version: newest, key: randomUuid() };
    const sent = [sending, ...unanswered];
    unanswered = sent;
    for (const each of sent) {
      const answer = await sendOnce(each);
      unanswered = unanswered.filter((other) => other !== each);
      if (!answer) continue;
      last = { ...each, stored: answer };
      [newest, unanswered] = [answer, []];
      return each === sending ? 'saved' : save(value);
    }
    let read: Version | null;
    try {
      read = await readNewest();
    } catch {
      return 'error';
    }
    if (!read || revisionOf(read) <= revisionOf(newest)) return 'conflict';
    newest = read;
    // If the service has forgotten the key of a request that it has already applied, it refuses the repeated request.
    const applied = sent.find((each) => isSameJson(each.merged, valueOf(newest)));
    if (applied) last = { ...applied, stored: newest };
    return save(value);
  }

  return {
    save,
    /** The revision that the editor shows, with the user's changes. 0 if it lacks changes by other people. */
    basis: () => (isSameJson(last.value, last.merged) ? revisionOf(last.stored) : 0),
    /** Loads the newest version. Resolves to whether it contains changes that the editor doesn't show. */
    async isReplaced(): Promise<boolean> {
      const version = await readNewest();
      // During the request, a save may have created a newer version.
      if (!version || revisionOf(version) < revisionOf(last.stored)) return false;
      return !isSameJson(mergeWith(version, last.value), last.value);
    },
  };
}

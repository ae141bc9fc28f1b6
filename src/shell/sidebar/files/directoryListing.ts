import { create } from 'zustand';
import type { TextKey } from '#i18n/keys.ts';
import { sessionGuard } from '#transport/session/generation.ts';

/** Thrown if a directory can't be read. `key` is the key of the text that tells the user why. */
export class ListingFailure extends Error {
  constructor(readonly key: TextKey) {
    super(key);
  }
}

export interface ListingPage<Entry> {
  entries: Entry[];
  /** Token of the next page. Empty on the last page. */
  next: string;
}

export interface DirectoryState<Entry> extends ListingPage<Entry> {
  loading: boolean;
  error?: TextKey;
}

/**
 * What to load of a directory: its first page if that isn't loaded, the next page, or the first page again, even if a
 * request is still running.
 */
export type WantedPage = 'first' | 'next' | 'firstAgain';

/** Joins pages in their order. An entry that is on two pages is listed once. */
const joined = <Entry extends { path: string }>(...pages: Entry[][]): Entry[] => [
  ...new Map(pages.flat().map((entry) => [entry.path, entry])).values(),
];

type ReadPage<Entry> = (directory: string, token?: string) => Promise<ListingPage<Entry>>;

const unread = { entries: [], next: '', loading: true };

/** Loads the directories of a tree when they are first needed. Responses to replaced requests are ignored. */
export function createDirectoryListing<Entry extends { path: string }>(
  readPage: ReadPage<Entry>,
  failureKey: TextKey,
) {
  const isCurrentSession = sessionGuard();
  const requests = new Map<string, object>();
  const store = create<Record<string, DirectoryState<Entry>>>(() => ({}));
  const read = (directory: string): DirectoryState<Entry> => store.getState()[directory] ?? unread;
  const change = (directory: string, state: Partial<DirectoryState<Entry>>) =>
    store.setState({ [directory]: { ...read(directory), ...state } });

  async function load(directory: string, wanted: WantedPage = 'first'): Promise<void> {
    const { entries: loadedEntries, next, loading, error } = read(directory);
    const isLoaded = !loading && !error;
    const isNext = wanted === 'next';
    if (wanted === 'first' && isLoaded) return;
    if (wanted !== 'firstAgain' && requests.has(directory)) return;
    if (isNext && !next) return;
    const request = {};
    const isLatest = () => requests.get(directory) === request;
    requests.set(directory, request);
    change(directory, { loading: true, error: undefined });
    let state: Partial<DirectoryState<Entry>>;
    try {
      const page = await readPage(directory, isNext ? next : undefined);
      state = { entries: joined(isNext ? loadedEntries : [], page.entries), next: page.next };
    } catch (failure) {
      state = { error: failure instanceof ListingFailure ? failure.key : failureKey };
    }
    if (!isLatest()) return;
    requests.delete(directory);
    if (isCurrentSession()) change(directory, { ...state, loading: false });
  }

  /**
   * Loads the entries of a directory again. The result is ignored if the directory's state has changed during the
   * requests.
   */
  async function readAgain(directory: string): Promise<void> {
    const listed = read(directory);
    let { entries, next } = await readPage(directory);
    while (next && entries.length < listed.entries.length) {
      const page = await readPage(directory, next);
      entries = joined(entries, page.entries);
      next = page.next;
    }
    if (read(directory) === listed && isCurrentSession())
      change(directory, { entries, next, error: undefined });
  }

  return {
    read,
    load,
    /** Loads all directories again, because other users may have changed them. If this fails, the old entries stay. */
    async refresh() {
      await Promise.all(Object.keys(store.getState()).map(readAgain));
    },
    /** Returns the state of a directory. The component renders again when the state changes. */
    useDirectory: (directory: string) => store((states) => states[directory] ?? unread),
    /** Removes all entries, and ignores the responses to pending requests. */
    clear() {
      requests.clear();
      store.setState({}, true);
    },
  };
}

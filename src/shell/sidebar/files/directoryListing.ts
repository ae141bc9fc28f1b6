import { create } from 'zustand';
import { sessionGuard } from '#transport/session/generation.ts';
import type { TextKey } from '#i18n/keys.ts';

/** A failure to read a directory for which the user is told a reason. */
export class ListingFailure extends Error {
  constructor(readonly key: TextKey) {
    super(key);
  }
}

export interface ListingPage<Entry> {
  entries: Entry[];
  /** Token of the next page, empty on the last. */
  next: string;
}

export interface DirectoryState<Entry> extends ListingPage<Entry> {
  loading: boolean;
  error?: TextKey;
}

export interface WantedPage {
  /** The next page in place of the first. */
  more?: boolean;
  /** Reads even a directory that is loaded or being loaded. */
  force?: boolean;
}

/** In their order; what is on two pages is listed once. */
const joined = <Entry extends { path: string }>(...pages: Entry[][]): Entry[] => [
  ...new Map(pages.flat().map((entry) => [entry.path, entry])).values(),
];

type ReadPage<Entry> = (directory: string, token?: string) => Promise<ListingPage<Entry>>;

const unread = { entries: [], next: '', loading: true };

/** Reads the directories of a tree when they are first asked for, and drops the answers that come too late. */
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

  async function load(directory: string, { more, force }: WantedPage = {}): Promise<void> {
    const { entries: known, next, loading, error } = read(directory);
    const wanted = loading || error || more;
    if (!force && (requests.has(directory) || !wanted)) return;
    if (more && !next) return;
    const request = {};
    const isLatest = () => requests.get(directory) === request;
    requests.set(directory, request);
    change(directory, { loading: true, error: undefined });
    let state: Partial<DirectoryState<Entry>>;
    try {
      const page = await readPage(directory, more ? next : undefined);
      state = { entries: joined(more ? known : [], page.entries), next: page.next };
    } catch (failure) {
      state = { error: failure instanceof ListingFailure ? failure.key : failureKey };
    }
    if (!isLatest()) return;
    requests.delete(directory);
    if (isCurrentSession()) change(directory, { ...state, loading: false });
  }

  /** As far as it has been read. What the user asks for meanwhile counts more. */
  async function readAgain(directory: string): Promise<void> {
    const known = read(directory);
    let { entries, next } = await readPage(directory);
    while (next && entries.length < known.entries.length) {
      const page = await readPage(directory, next);
      entries = joined(entries, page.entries);
      next = page.next;
    }
    if (read(directory) === known && isCurrentSession())
      change(directory, { entries, next, error: undefined });
  }

  return {
    read,
    load,
    /** Looks for what others have changed. What is there stays where that fails. */
    async refresh() {
      await Promise.all(Object.keys(store.getState()).map(readAgain));
    },
    /** The state of a directory; the component follows it. */
    useDirectory: (directory: string) => store((states) => states[directory] ?? unread),
    /** Forgets everything, and what is still on its way. */
    clear() {
      requests.clear();
      store.setState({}, true);
    },
  };
}

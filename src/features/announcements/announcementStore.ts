import { everyMinute } from '#base/everyMinute.ts';
import { createFreshLoader } from '#base/freshLoader.ts';
import { type Loading, loadInto } from '#base/loading.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { createSessionStore } from '#transport/session/sessionStore.ts';
import { announcementsApi } from './api.ts';

const minutesBetweenRequests = 3;

interface AnnouncementState extends Loading {
  /** Undefined before the first load. */
  items?: AnnouncementRecord[];
  unreadCount: number;
  /** Empty if there are no further pages. */
  nextPageToken: string;
}

const newestFirst = (one: AnnouncementRecord, other: AnnouncementRecord) =>
  Date.parse(other.published_at) - Date.parse(one.published_at);

/** Merges two lists, newest first. If both contain an announcement, the version in `received` is used. */
export function mergeAnnouncements(
  listed: readonly AnnouncementRecord[],
  received: readonly AnnouncementRecord[],
): AnnouncementRecord[] {
  const byId = new Map([...listed, ...received].map((item) => [item.announcement_id, item]));
  return [...byId.values()].sort(newestFirst);
}

/** Stores the news that the makers of the application publish for its users. */
export const useAnnouncementStore = createSessionStore(
  (): AnnouncementState => ({ loading: false, unreadCount: 0, nextPageToken: '' }),
  (set, get) => {
    const loader = createFreshLoader();

    async function readPage(token?: string) {
      const page = await loader.load(() =>
        announcementsApi.listAnnouncements({ page_token: token }),
      );
      const { items, unread_count: unreadCount, next_page_token: nextPageToken } = page;
      return { items, unreadCount, nextPageToken };
    }
    /** Loads the first page again. Further pages are kept if they still follow the first page without a gap. */
    async function readFirstPage() {
      const page = await readPage();
      const oldest = page.items.at(-1);
      const { items = [], nextPageToken } = get();
      const further = items.filter((item) => oldest && newestFirst(oldest, item) < 0);
      const isConnected = further.length < items.length;
      if (!page.nextPageToken || further.length === 0 || !isConnected) return page;
      return { ...page, items: mergeAnnouncements(further, page.items), nextPageToken };
    }
    const loadFirstPage = singleFlight(() => loadInto(set, readFirstPage));
    return {
      load: async ({ force = false } = {}): Promise<void> => {
        if (force || !get().items) await loadFirstPage();
      },

      /** Loads the next page. Throws if the request fails. */
      async loadMore(): Promise<void> {
        const { nextPageToken } = get();
        if (!nextPageToken) return;
        const page = await readPage(nextPageToken);
        set(({ items = [] }) => ({ ...page, items: mergeAnnouncements(items, page.items) }));
      },

      async markRead(id: string): Promise<void> {
        const item = get().items?.find(({ announcement_id }) => announcement_id === id);
        if (!item || item.read) return;
        const marked = await announcementsApi.markAnnouncementRead(id, 'web');
        loader.repeatRunning();
        const readItem = marked.announcement ?? {
          ...item,
          read: true,
          read_at: new Date().toISOString(),
        };
        set(({ items }) => ({
          items: items?.map((each) => (each.announcement_id === id ? readItem : each)),
          unreadCount: marked.unread_count,
        }));
      },

      async markAllRead(): Promise<void> {
        if (get().unreadCount === 0) return;
        const { unread_count: unreadCount } =
          await announcementsApi.markAllAnnouncementsRead('web');
        loader.repeatRunning();
        const read_at = new Date().toISOString();
        set(({ items }) => ({
          items: items?.map((each) => (each.read ? each : { ...each, read: true, read_at })),
          unreadCount,
        }));
      },
    };
  },
);

/** Loads new announcements every few minutes while the page is visible. Returns a function that stops this. */
export function startAnnouncementPolling(): () => void {
  const refresh = () => {
    if (!document.hidden && navigator.onLine)
      void useAnnouncementStore.getState().load({ force: true });
  };
  const watching = new AbortController();
  onFocusOrReconnect(refresh, watching.signal);
  const stopPolling = everyMinute(refresh, minutesBetweenRequests);
  refresh();
  return () => {
    stopPolling();
    watching.abort();
  };
}

import { type RefObject, useEffect, useMemo, useState } from 'react';
import { storedTexts } from '#base/stored.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { ownKey } from '#transport/session/userStorage.ts';
import { useAnnouncementStore } from './announcementStore.ts';

const mostIds = 500;

/** The ids by storage key. Keeps notices from coming back until the next start if the browser blocks local storage. */
const idsInMemory = new Map<string, string[]>();

const newestIds = (ids: readonly string[]) => [...new Set(ids)].slice(-mostIds);

/** Returns the ids of the important announcements that the user has already seen. */
const readNoticedIds = (key: string): string[] =>
  newestIds([...storedTexts(key).read(), ...(idsInMemory.get(key) ?? [])]);

function addNoticedIds(key: string, added: readonly string[]): void {
  const earlier = readNoticedIds(key);
  const ids = newestIds([...earlier, ...added]);
  idsInMemory.set(key, ids);
  if (ids.join() !== earlier.join()) storedTexts(key).write(ids);
}

const idOf = ({ announcement_id }: AnnouncementRecord) => announcement_id;

/**
 * Returns the newest important announcement that the user hasn't seen yet, and a function that dismisses it. `notice`
 * is the element that shows the announcement.
 */
export function useImportantAnnouncement(userId: number, notice: RefObject<HTMLElement | null>) {
  const key = ownKey('noticedAnnouncements', userId);
  /**
   * Ids of the announcements that are no longer shown. An announcement is stored as seen at once, but added here only
   * when the user dismisses the notice, or when another window has stored the id.
   */
  const [hiddenIds, setHiddenIds] = useState(() => readNoticedIds(key));
  const path = useCurrentPath();
  const items = useAnnouncementStore((store) => store.items);
  const important = useMemo(() => items?.filter(({ priority }) => priority === 'high'), [items]);

  // Another notice may hide this one. On the next page, that notice may be gone, so check again when `path` changes.
  useEffect(() => {
    const isHidden = notice.current?.getClientRects().length === 0;
    if (important && !document.hidden && !isHidden) addNoticedIds(key, important.map(idOf));
  }, [key, important, path, notice]);
  useEffect(() => storedTexts(key).follow(() => setHiddenIds(readNoticedIds(key))), [key]);

  const shown = important?.filter((item) => !item.read && !hiddenIds.includes(idOf(item))) ?? [];
  return {
    announcement: path === appRoutes.announcements ? undefined : shown[0],
    dismiss() {
      addNoticedIds(key, shown.map(idOf));
      setHiddenIds(readNoticedIds(key));
    },
  };
}

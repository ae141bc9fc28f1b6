import { type RefObject, useEffect, useMemo, useState } from 'react';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { storedTexts } from '#base/stored.ts';
import { ownKey } from '#transport/session/userStorage.ts';
import { useAnnouncementStore } from './announcementStore.ts';

const longestList = 500;

const lastOf = (ids: readonly string[]) => [...new Set(ids)].slice(-longestList);

/**
 * Ids of the announcements that the user has seen since the page was loaded. Needed if the browser blocks local
 * storage.
 */
const inThisVisit = new Map<string, string[]>();

function readNoticed(key: string): string[] {
  return lastOf([...storedTexts(key).read(), ...(inThisVisit.get(key) ?? [])]);
}

function addNoticed(key: string, ids: readonly string[]): void {
  const noticedIds = readNoticed(key);
  const noticed = lastOf([...noticedIds, ...ids]);
  inThisVisit.set(key, noticed);
  if (noticed.join() !== noticedIds.join()) storedTexts(key).write(noticed);
}

const idOf = ({ announcement_id }: AnnouncementRecord) => announcement_id;

/**
 * Returns the newest important announcement that the user hasn't seen yet, and a function that dismisses it. `notice`
 * is the element that shows the announcement.
 */
export function useImportantAnnouncement(userId: number, notice: RefObject<HTMLElement | null>) {
  const key = ownKey('noticedAnnouncements', userId);
  /**
   * The stored ids when this window last read them. Newly stored ids are missing here, so that the notice stays until
   * the user dismisses it.
   */
  const [noticed, setNoticed] = useState(() => readNoticed(key));
  const path = useCurrentPath();
  const items = useAnnouncementStore((store) => store.items);
  const important = useMemo(() => items?.filter(({ priority }) => priority === 'high'), [items]);

  useEffect(() => {
    const isCovered = notice.current?.getClientRects().length === 0;
    if (important && !document.hidden && !isCovered) addNoticed(key, important.map(idOf));
  }, [key, important, path, notice]);
  useEffect(() => storedTexts(key).follow(() => setNoticed(readNoticed(key))), [key]);

  const shown = important?.filter((item) => !item.read && !noticed.includes(idOf(item))) ?? [];
  return {
    announcement: path === appRoutes.announcements ? undefined : shown[0],
    dismiss() {
      addNoticed(key, shown.map(idOf));
      setNoticed(readNoticed(key));
    },
  };
}

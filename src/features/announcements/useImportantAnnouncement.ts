import { type RefObject, useEffect, useMemo, useState } from 'react';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { storedTexts } from '#base/stored.ts';
import { ownKey } from '#transport/session/userStorage.ts';
import { useAnnouncementStore } from './announcementStore.ts';

const longestList = 500;

const lastOf = (ids: readonly string[]) => [...new Set(ids)].slice(-longestList);

/** What was written in this visit, for a device that keeps nothing. */
const inThisVisit = new Map<string, string[]>();

function readNoticed(key: string): string[] {
  return lastOf([...storedTexts(key).read(), ...(inThisVisit.get(key) ?? [])]);
}

function addNoticed(key: string, ids: readonly string[]): void {
  const known = readNoticed(key);
  const noticed = lastOf([...known, ...ids]);
  inThisVisit.set(key, noticed);
  if (noticed.join() !== known.join()) storedTexts(key).write(noticed);
}

const idOf = ({ announcement_id }: AnnouncementRecord) => announcement_id;

/**
 * The newest important announcement that the user has not noticed yet: in this visit, and on this device. The notice that
 * shows it may lie behind another one.
 */
export function useImportantAnnouncement(userId: number, notice: RefObject<HTMLElement | null>) {
  const key = ownKey('noticedAnnouncements', userId);
  /** As it was when this window last looked: what it shows itself stays until it is put away. */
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

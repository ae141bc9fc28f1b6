import { type RefObject, useEffect, useMemo, useState } from 'react';
import type { AnnouncementRecord } from '#schema/readers/announcement.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useAnnouncementStore } from './announcementStore.ts';
import { addNoticed, noticedKey, readNoticed } from './noticedAnnouncements.ts';

const idOf = ({ announcement_id }: AnnouncementRecord) => announcement_id;

/**
 * The newest important announcement that the user has not noticed yet: in this visit, and on this device. The notice that
 * shows it may lie behind another one.
 */
export function useImportantAnnouncement(userId: number, notice: RefObject<HTMLElement | null>) {
  const key = noticedKey(userId);
  /** As it was when this window last looked: what it shows itself stays until it is put away. */
  const [noticed, setNoticed] = useState(() => readNoticed(key));
  const path = useCurrentPath();
  const items = useAnnouncementStore((store) => store.items);
  const important = useMemo(() => items?.filter(({ priority }) => priority === 'high'), [items]);

  useEffect(() => {
    const isCovered = notice.current?.getClientRects().length === 0;
    if (important && !document.hidden && !isCovered) addNoticed(key, important.map(idOf));
  }, [key, important, path, notice]);
  useEffect(() => {
    const follow = (event: StorageEvent) => event.key === key && setNoticed(readNoticed(key));
    window.addEventListener('storage', follow);
    return () => window.removeEventListener('storage', follow);
  }, [key]);

  const shown = important?.filter((item) => !item.read && !noticed.includes(idOf(item))) ?? [];
  return {
    announcement: path === appRoutes.announcements ? undefined : shown[0],
    dismiss() {
      addNoticed(key, shown.map(idOf));
      setNoticed(readNoticed(key));
    },
  };
}

/*
 * Renders a bell that opens the announcements, with the unread count from the store in its label.
 * With nothing unread, the label is the title alone and the bell has no pending mark.
 */
import { useNavigate } from 'react-router';
import { useAnnouncementStore } from '#features/personal/announcements/announcementStore.ts';
import { NotificationBell } from '#features/personal/announcements/NotificationBell.tsx';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

/** Leads to the announcements where no sidebar does. */
export function AnnouncementsBell() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const unread = useAnnouncementStore((store) => store.unreadCount);
  // Returns only after the other hooks, so that their order stays the same when the width changes.
  if (useTabletOrWider()) return null;
  const title = t('announcements.title');
  return (
    <NotificationBell
      label={unread > 0 ? `${title} · ${t('announcements.unread', { count: unread })}` : title}
      hasPending={unread > 0}
      remind
      onClick={() => void navigate(appRoutes.announcements)}
    />
  );
}

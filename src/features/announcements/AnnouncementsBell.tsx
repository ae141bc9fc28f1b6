/*
 * Connects the announcement store to NotificationBell. The unread count decides on the dot and the
 * label, and a click leads to the announcements page.
 */
import { useNavigate } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { useAnnouncementStore } from './announcementStore.ts';
import { NotificationBell } from './NotificationBell.tsx';

/** Opens the announcements, and shows whether some are unread. */
export function AnnouncementsBell({ compact }: { compact?: boolean }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const unread = useAnnouncementStore((store) => store.unreadCount);
  const title = t('announcements.title');
  // The dot is hidden from screen readers, so the label has to state the number of unread
  // announcements.
  return (
    <NotificationBell
      remind
      compact={compact}
      label={unread > 0 ? `${title} · ${t('announcements.unread', { count: unread })}` : title}
      hasPending={unread > 0}
      onClick={() => void navigate(appRoutes.announcements)}
    />
  );
}

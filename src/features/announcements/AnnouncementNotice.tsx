/*
 * Shows the title and summary of the announcement that useImportantAnnouncement supplies, or
 * nothing while there is none. The close button and the link to all announcements both call the
 * hook's `dismiss`, so following the link also ends the notice.
 */
import { useRef } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { BellIcon, XIcon } from '#ui/icons/icons.ts';
import { useImportantAnnouncement } from './useImportantAnnouncement.ts';

/** Shows the newest important announcement until the user dismisses it. */
export function AnnouncementNotice({ userId }: { userId: number }) {
  const { t } = useTranslation();
  // The hook gets this ref before the section exists. It is null until an announcement has been
  // rendered, and again once the notice is gone.
  const notice = useRef<HTMLElement>(null);
  const { announcement, dismiss } = useImportantAnnouncement(userId, notice);
  // Must stay below the hooks, because React needs them to run in the same order at each render.
  if (!announcement) return null;
  return (
    <section
      ref={notice}
      aria-label={t('announcements.newNotice')}
      className="vl-card flex items-start gap-3 py-3 pr-3 pl-4 text-sm shadow-lg"
    >
      <BellIcon size={18} aria-hidden className="mt-0.5 shrink-0 text-accent" />
      <div className="min-w-0 flex-1">
        <p className="text-xs text-muted">{t('announcements.newNotice')}</p>
        <p className="font-medium wrap-anywhere">{announcement.title}</p>
        {announcement.summary && <p className="line-clamp-2 text-muted">{announcement.summary}</p>}
        <Button asChild variant="link" size="sm" className="mt-1">
          <Link to={appRoutes.announcements} onClick={dismiss}>
            {t('announcements.viewAll')}
          </Link>
        </Button>
      </div>
      <IconButton
        className="size-8 text-muted hover:bg-surface hover:text-ink"
        aria-label={t('announcements.dismiss')}
        onClick={dismiss}
      >
        <XIcon size={16} />
      </IconButton>
    </section>
  );
}

/*
 * Renders one moment of a project as a list row that links to the moment's page. The row keeps no
 * state and checks no rights: each icon button appears only if its callback is passed, so the
 * parent decides what the user can do here. Details that are missing are dropped from the
 * description together with their separator.
 */
import type { ProjectMomentRecord } from '#features/projects/records.ts';
import { formatDateTime, formatShortDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ListRow } from '#ui/common/ListRow.tsx';
import { CalendarIcon, PanelRightOpenIcon, UnlinkIcon } from '#ui/icons/icons.ts';

interface ProjectMeetingRowProps {
  meeting: ProjectMomentRecord;
  /** Undefined if the frame can't show a moment beside the page. */
  onOpenBeside?: () => void;
  /** Undefined if the user isn't allowed to remove the moment from the project. */
  onUnlink?: () => void;
}

/**
 * The buttons are transparent rather than removed, so they can still take keyboard focus, which
 * then reveals them. With a coarse pointer there is no hover to rely on, so this style shows them
 * at once and makes them larger.
 */
const action =
  'size-8 text-faint opacity-0 transition group-focus-within:opacity-100 group-hover:opacity-100 hover:bg-ink/8 hover:text-ink pointer-coarse:size-11 pointer-coarse:opacity-100';

export function ProjectMeetingRow({
  meeting: { moment_id, title: ownTitle, duration_sec, linked_by, occurred_at },
  onOpenBeside,
  onUnlink,
}: ProjectMeetingRowProps) {
  const { t } = useTranslation();
  // An empty title also gets the fallback, which ?? would not do.
  const title = ownTitle || t('projects.meetings.untitled');
  // Whole minutes, but at least 1: 20 seconds round to 0 and show as 1, 100 seconds show as 2. A
  // duration of 0 gives false and is filtered out below.
  const details = [
    duration_sec > 0 &&
      t('datetime.durationMinutes', { n: Math.max(1, Math.round(duration_sec / 60)) }),
    linked_by && t('projects.meetings.linkedBy', { name: linked_by.display_name }),
  ];
  return (
    <ListRow
      leading={<CalendarIcon size={18} />}
      title={title}
      description={details.filter(Boolean).join(' · ')}
      meta={
        occurred_at && (
          <time dateTime={occurred_at} data-tooltip={formatDateTime(occurred_at)}>
            {formatShortDate(occurred_at)}
          </time>
        )
      }
      to={appRoutes.moment(moment_id)}
    >
      {onOpenBeside && (
        <IconButton
          aria-label={t('ui2.shellPages.openInReview', { title })}
          tooltip={t('ui2.shellPages.openInReviewShort')}
          className={cn(action, 'max-md:hidden')}
          onClick={onOpenBeside}
        >
          <PanelRightOpenIcon size={16} />
        </IconButton>
      )}
      {onUnlink && (
        <IconButton
          aria-label={t('projects.meetings.unlink')}
          className={action}
          onClick={onUnlink}
        >
          <UnlinkIcon size={16} />
        </IconButton>
      )}
    </ListRow>
  );
}

/*
 * Renders one moment as a row with its time, type icon, title and preview. The row has two modes,
 * decided by whether a selection is passed. Without one, the main button opens the moment, and the
 * status and delete controls follow it. With one, a checkbox appears, the same button toggles the
 * choice, and those controls disappear.
 */
import { motion } from 'motion/react';
import { MomentTypeIcon } from '#features/moments/display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '#features/moments/display/useMomentDisplay.ts';
import { momentDate } from '#features/moments/timeline/groupMomentsByDay.ts';
import { MomentStatusChip } from '#features/moments/timeline/row/MomentStatusChip.tsx';
import {
  type RowSelection,
  TimelineSelectionCheckbox,
} from '#features/moments/timeline/selection/TimelineSelectionCheckbox.tsx';
import { formatShortDate } from '#i18n/dates.ts';
import { formatClock } from '#i18n/formatClock.ts';
import { formatTimeOfDay } from '#i18n/formatTimeOfDay.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { cn } from '#ui/base/cn.ts';
import { dayKey } from '#ui/calendar/dayKey.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { listMotionVariants } from '#ui/motion/listMotion.ts';
import './momentTimeline.css';

interface MomentTimelineRowProps {
  moment: Moment;
  title: string;
  selected?: boolean;
  /** Shows the date instead of the time, and leaves out the duration. */
  compact?: boolean;
  /** The moment in the row above. If both rows have the same time, this row hides its own. */
  previousMoment?: Moment;
  onOpen: () => void;
  /**
   * Leave this out for a moment that can't be deleted; the delete button then isn't shown.
   */
  onDelete?: () => void;
  /**
   * Its presence alone switches the row to selection mode, even when the moment isn't checked.
   */
  selection?: RowSelection;
}

export function MomentTimelineRow({
  moment,
  title,
  selected = false,
  compact = false,
  previousMoment,
  onOpen,
  onDelete,
  selection,
}: MomentTimelineRowProps) {
  const { t } = useTranslation();
  const { status, live, preview } = useMomentDisplay(moment);
  const date = momentDate(moment);
  // Stays undefined for the first row, which then never counts as a repeat.
  const before = previousMoment && momentDate(previousMoment);
  // The day must match in both modes, so 09:30 on two different days is shown twice. Compact rows
  // show just the date, so the same day is enough for them; other rows must also have the same
  // formatted time. A repeated time is made invisible rather than removed, which keeps its space
  // and the alignment of the row.
  const repeatsTime =
    before !== undefined &&
    dayKey(before) === dayKey(date) &&
    (compact || formatTimeOfDay(before) === formatTimeOfDay(date));
  // React writes false into data attributes as the text "false", which a selector for the bare
  // attribute would still match. Turning false into undefined removes the attribute.
  return (
    <motion.li
      variants={listMotionVariants.item}
      className="vl-moment-timeline__row"
      data-status={status}
      data-moment-id={moment.id}
      data-selected={selected || undefined}
      data-batch-selecting={selection !== undefined || undefined}
      data-batch-selected={selection?.checked || undefined}
    >
      <time
        className={cn('vl-moment-timeline__time', repeatsTime && 'invisible')}
        aria-hidden={repeatsTime || undefined}
        dateTime={moment.occurred_at ?? moment.created_at}
      >
        {compact ? formatShortDate(date) : formatTimeOfDay(date)}
      </time>
      <span className="vl-moment-timeline__rail">
        <MomentTypeIcon moment={moment} live={live} size={14} />
      </span>
      {selection && <TimelineSelectionCheckbox title={title} selection={selection} />}
      <button
        type="button"
        data-tooltip={title}
        className="vl-moment-timeline__hit"
        disabled={selection?.disabled}
        aria-pressed={selection?.checked}
        aria-current={(!selection && selected) || undefined}
        onClick={selection ? selection.onToggle : onOpen}
      >
        <span className="flex min-w-0 items-baseline gap-2">
          <span className="truncate font-medium">{title}</span>
          {!compact && moment.duration_sec !== undefined && (
            <span className="flex-none text-xs text-faint tabular-nums">
              {formatClock(moment.duration_sec)}
            </span>
          )}
        </span>
        {preview && <span className="line-clamp-2 text-xs text-muted">{preview}</span>}
        {selection?.protected && (
          <span className="text-xs text-warn">{t('timelineSelection.recordingActive')}</span>
        )}
      </button>
      {!selection && (
        <>
          <MomentStatusChip moment={moment} />
          {onDelete && <DeleteIconButton onClick={onDelete} />}
        </>
      )}
    </motion.li>
  );
}

/*
 * Renders one recording as a sidebar list item: a link with the title, an optional status mark and
 * a delete button. The caller owns the deletion, so the row holds no deletion state and only
 * reflects the flags it gets. What the row says about its state comes from three sources in order:
 * the recording flag, the moment's current activity, then its stored status. The resulting text
 * feeds both the tooltip detail and the text for screen readers.
 */
import type { MouseEvent } from 'react';
import { Link } from 'react-router';
import { recordingLabels } from '#features/moments/activity/momentActivity.ts';
import { useMomentActivity } from '#features/moments/activity/useMomentActivity.ts';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { TrashIcon } from '#ui/icons/icons.ts';
import { StatusMark } from '../StatusMark.tsx';

interface RecordingHistoryRowProps {
  moment: Pick<Moment, 'id' | 'status'>;
  title: string;
  selected?: boolean;
  /** Whether this moment is being recorded now, so that it can't be deleted. */
  recordingProtected?: boolean;
  /** Whether any recording is being deleted. */
  busy?: boolean;
  /** Whether this recording is being deleted. */
  deleting?: boolean;
  /**
   * Called directly by the button's click. The row asks no question first, so a confirmation is up
   * to the caller.
   */
  onDelete: () => void;
  to?: string;
}

export function RecordingHistoryRow({
  moment,
  title,
  selected = false,
  recordingProtected = false,
  busy = false,
  deleting = false,
  onDelete,
  to = appRoutes.moment(moment.id),
}: RecordingHistoryRowProps) {
  const { t } = useTranslation();
  const activity = useMomentActivity(moment);
  // A moment that has failed or is finished may be processed again.
  const status = activity === 'processing' ? 'processing' : moment.status;
  // A running recording wins over whatever label the activity has. Without either, this is
  // undefined and the status decides below.
  const recording = recordingProtected ? 'record.dockRecording' : recordingLabels[activity];
  // With no recording label, a failed moment gives the text for "moment.status.failed". A status
  // other than processing or failed gives false, and then neither mark nor text is rendered.
  const statusText = recording
    ? t(recording)
    : (status === 'processing' || status === 'failed') && t(`moment.status.${status}`);
  // The aria-disabled attribute alone doesn't stop a link. The router skips its navigation when
  // the click's default is already prevented.
  const stayPut = (event: MouseEvent) => event.preventDefault();

  // False for an unprotected row, so that the tooltip falls back to the plain delete text.
  // Otherwise the reason is also appended to the button's label.
  const protection = recordingProtected && t('timelineSelection.recordingProtected');
  const deleteLabel = t('timeline.deleteNamed', { title });
  return (
    <li className="group/row relative">
      <Link
        to={to}
        aria-current={selected ? 'page' : undefined}
        aria-disabled={deleting || undefined}
        data-tooltip={title}
        data-tooltip-detail={statusText || undefined}
        className={cn(
          'vl-row',
          'group-focus-within/row:pr-8 group-hover/row:pr-8 aria-disabled:opacity-45 pointer-coarse:pr-12!',
        )}
        onClick={deleting ? stayPut : undefined}
      >
        <span className={cn('min-w-0 flex-1 truncate', isJapanese(title) && 'vl-japanese')}>
          {title}
        </span>
        {statusText && (
          <>
            <StatusMark status={!recording && status === 'failed' ? 'error' : 'running'} />
            <span className="sr-only">{statusText}</span>
          </>
        )}
      </Link>
      <span className={cn('vl-row-actions', deleting && 'opacity-100')}>
        <IconButton
          aria-label={protection ? `${deleteLabel} ${protection}` : deleteLabel}
          tooltip={protection || t('common.delete')}
          aria-busy={deleting || undefined}
          disabled={recordingProtected || busy}
          className="vl-row-action not-disabled:hover:text-danger"
          onClick={onDelete}
        >
          {deleting ? <Spinner size={14} /> : <TrashIcon size={14} />}
        </IconButton>
      </span>
    </li>
  );
}

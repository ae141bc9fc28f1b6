/*
 * Draws a recent moment as a workspace row with an icon, title, optional preview and date, plus an
 * optional second button for `onReview`. The second button sits next to the main one instead of
 * inside it, because HTML doesn't allow a button within a button.
 */
import { useTranslation } from '#texts/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { PanelRightOpenIcon } from '#ui/icons/icons.ts';
import { MomentTypeIcon } from '../../display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '../../display/useMomentDisplay.ts';
import type { RecentMomentProps } from './RecentMomentCard.tsx';

interface RecentMomentRowProps extends RecentMomentProps {
  /** Opens it beside the page. */
  onReview?: () => void;
}

/** A recent moment as a row of the workspace. */
export function RecentMomentRow({ moment, title, date, onOpen, onReview }: RecentMomentRowProps) {
  const { t } = useTranslation();
  const { status, live, preview } = useMomentDisplay(moment);
  // A live moment keeps its type icon even if its status is in this list, because `live` is
  // checked first. For example, `processing` shows the spinner when `live` is false and the icon
  // when it is true. The statuses `done` and `failed` show the icon.
  const isOnItsWay = !live && ['processing', 'pending', 'uploaded'].includes(status);
  return (
    <li className="vl-u2-row flex items-center" data-type={moment.type} data-status={status}>
      <Tooltip label={title}>
        <button type="button" className="vl-u2-row__hit" data-list-item="" onClick={onOpen}>
          <span className="vl-u2-row__leading">
            {isOnItsWay ? <Spinner size={14} /> : <MomentTypeIcon moment={moment} live={live} />}
          </span>
          <span className="vl-u2-row__text">
            <span className="vl-u2-row__title">{title}</span>
            {preview && <span className="vl-u2-row__description">{preview}</span>}
          </span>
          <span className="vl-u2-row__meta">{date}</span>
        </button>
      </Tooltip>
      {onReview && (
        <IconButton
          className="vl-reach size-8 text-muted hover:text-ink"
          aria-label={t('ui2.shellPages.openInReview', { title })}
          tooltip={t('ui2.shellPages.openInReviewShort')}
          onClick={onReview}
        >
          <PanelRightOpenIcon size={16} />
        </IconButton>
      )}
    </li>
  );
}

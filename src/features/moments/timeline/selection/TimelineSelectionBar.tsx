/*
 * Renders the controls for selecting several moments and deleting them. All state and handlers
 * come from the `selection` object, and this component keeps none itself. While inactive it shows
 * at most a start button, and while active it shows a select-all box, a count and the actions.
 * During a deletion with `progress`, the count gives way to the progress text and Cancel to Stop.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ListChecksIcon, Trash2Icon } from '#ui/icons/icons.ts';
import type { TimelineSelection } from './useTimelineSelection.ts';
import '../timeline.css';

interface TimelineSelectionBarProps {
  selection: TimelineSelection;
  /** Whether to show the button that starts a selection. */
  entry?: boolean;
}

/** Renders the actions for the selected moments. */
export function TimelineSelectionBar({ selection, entry = true }: TimelineSelectionBarProps) {
  const { t } = useTranslation();
  const { active, selectedIds, allSelected, availableCount, busy, progress } = selection;
  const count = selectedIds.size;
  if (!active) {
    // There is no point in starting a selection when no moment can be selected.
    if (!entry || availableCount === 0) return null;
    return (
      <Button variant="ghost" size="sm" onClick={selection.start}>
        <ListChecksIcon size={16} />
        {t('timelineSelection.start')}
      </Button>
    );
  }
  return (
    <section
      className="vl-timeline-selection"
      aria-label={t('timelineSelection.start')}
      aria-busy={busy}
    >
      <label className="flex min-h-8 min-w-max flex-1 items-center gap-2.5">
        <input
          // Focus this field, so that keyboard users can continue here after they have started a selection.
          autoFocus
          ref={(box) => {
            // HTML has no attribute for the mixed state, so it is set on the element. The inline
            // ref is a new function on each render, so React runs it again and the state follows
            // the count. With 3 moments selected but not all, the box is mixed; with 0 or all, it
            // isn't. The check is needed because React passes null on detaching.
            if (box) box.indeterminate = count > 0 && !allSelected;
          }}
          type="checkbox"
          className="size-4 accent-accent"
          aria-label={t('timelineSelection.selectLoaded')}
          checked={allSelected}
          disabled={busy || availableCount === 0}
          onChange={selection.toggleAll}
        />
        <output>
          {progress
            ? t('timelineSelection.progress', progress)
            : t('timelineSelection.selected', { count })}
        </output>
      </label>
      <span className="ml-auto flex flex-wrap gap-1">
        {progress ? (
          <Button variant="secondary" size="sm" onClick={selection.stop}>
            {t('timelineSelection.stop')}
          </Button>
        ) : (
          <Button variant="ghost" size="sm" disabled={busy} onClick={selection.cancel}>
            {t('timelineSelection.cancel')}
          </Button>
        )}
        <Button
          variant="danger"
          size="sm"
          disabled={busy || count === 0}
          loading={progress !== undefined}
          onClick={selection.remove}
        >
          <Trash2Icon size={14} />
          {count === 0 ? t('common.delete') : t('timelineSelection.deleteCount', { count })}
        </Button>
      </span>
    </section>
  );
}

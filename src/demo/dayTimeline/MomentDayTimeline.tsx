/*
 * Lays out the moments as one collapsible list per day, with the days and their order taken from
 * the sections it receives. Each row gets its title, its neighbour above and its part of the batch
 * selection from here, and reports opening and deleting back through the callbacks. The browser's
 * details element holds the collapsed state, so there is no React state for it. Animations follow
 * the visitor's setting for reduced motion.
 */
import { motion, MotionConfig } from 'motion/react';
import { timelineTitle } from '#features/moments/timeline/row/timelineTitle.ts';
import { rowSelection } from '#features/moments/timeline/selection/rowSelection.ts';
import type { TimelineListProps } from '#features/moments/timeline/TimelineList.tsx';
import { useDayTitle } from '#features/moments/timeline/useDayTitle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { listMotionVariants } from '#ui/motion/listMotion.ts';
import { MomentTimelineRow } from './MomentTimelineRow.tsx';

/** Shows moments by day. Each day can be collapsed. */
export function MomentDayTimeline({
  sections,
  selectedId,
  desktop,
  aiTitles,
  onOpen,
  onDelete,
  selection,
}: TimelineListProps) {
  const { t } = useTranslation();
  const dayTitle = useDayTitle();
  return (
    <MotionConfig reducedMotion="user">
      <motion.div
        className="vl-moment-timeline"
        variants={listMotionVariants.container}
        initial="hidden"
        animate="visible"
      >
        {sections.map(({ key, date, moments }) => (
          <details key={key} open className="group">
            <summary className="vl-moment-timeline__day">
              <h2 className="text-sm font-semibold">{dayTitle(date)}</h2>
              <ChevronDownIcon size={14} className="transition-transform group-open:rotate-180" />
              <span className="ml-auto text-xs text-muted">
                {t('timeline.dayCount', { n: moments.length })}
              </span>
            </summary>
            <ol>
              {moments.map((moment, index) => {
                // Works out for this one moment whether it can be deleted and what its checkbox
                // needs, if there is a selection.
                const { deletable, selection: choice } = rowSelection(selection, moment.id);
                // The first row of a day has no previous moment, so it always shows its time. The
                // open moment is marked on desktop only. Without onDelete, the row leaves out its
                // delete button.
                return (
                  <MomentTimelineRow
                    key={moment.id}
                    moment={moment}
                    title={timelineTitle(moment, aiTitles)}
                    previousMoment={moments[index - 1]}
                    selected={desktop && moment.id === selectedId}
                    onOpen={() => onOpen(moment)}
                    onDelete={deletable ? () => onDelete(moment) : undefined}
                    selection={choice}
                  />
                );
              })}
            </ol>
          </details>
        ))}
      </motion.div>
    </MotionConfig>
  );
}

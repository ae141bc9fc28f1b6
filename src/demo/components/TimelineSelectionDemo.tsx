/*
 * Connects one selection to two timelines that show the same sample moments. The state is just a
 * list of numbers: moments are derived from it on each render, and deleting removes a number. The
 * selection bar, both timelines and the dialog share the object returned by
 * `useTimelineSelection`, so a moment selected in one timeline is selected in the other.
 */
import { useState } from 'react';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import { TimelineSelectionBar } from '#features/moments/timeline/selection/TimelineSelectionBar.tsx';
import { useTimelineSelection } from '#features/moments/timeline/selection/useTimelineSelection.ts';
import { TimelineList } from '#features/moments/timeline/TimelineList.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { MomentDayTimeline } from '../dayTimeline/MomentDayTimeline.tsx';
import { sampleMoment } from '../sampleMoment.ts';
import { Specimens } from './Specimens.tsx';

/**
 * Both the initial state and the target of a reset. Deleting filters into a new array, so this one
 * stays complete.
 */
const allNumbers = [1, 2, 3];

function sampleOf(number: number, title: string): Moment {
  // Samples lie ten minutes apart on one local day: number 1 at 10:00, number 3 at 10:20.
  const time = new Date(2026, 9, 21, 10, (number - 1) * 10).toISOString();
  return sampleMoment({
    id: -number,
    title: `${title} ${number}`,
    type: 'note',
    occurred_at: time,
    created_at: time,
  });
}

const doNothing = () => {};

/** Shows how users select and delete several moments at once, in both timelines. */
export function TimelineSelectionDemo() {
  const { t } = useTranslation();
  const title = t('timelineSelection.demo');
  const [numbers, setNumbers] = useState(allNumbers);
  const moments = numbers.map((number) => sampleOf(number, title));
  const selection = useTimelineSelection({
    moments,
    // Ids are negated numbers, so the sign is turned back here: deleting id -2 leaves 1 and 3. The
    // updater form lets several deletions in a row build on each other instead of on the list of
    // an old render.
    onDelete: async (id) => setNumbers((current) => current.filter((number) => number !== -id)),
  });
  const list = {
    sections: groupMomentsByDay(moments),
    desktop: false,
    aiTitles: {},
    selection,
    onOpen: doNothing,
    onDelete: doNothing,
  };
  // The selection is cancelled along with the restore, so returning moments don't come back
  // selected. The button is disabled while the selection is busy.
  function reset() {
    selection.cancel();
    setNumbers(allNumbers);
  }
  return (
    <section
      id="timeline-selection-demo"
      aria-labelledby="timeline-selection-heading"
      className="grid scroll-mt-6 grid-cols-1 gap-6"
    >
      <h3 id="timeline-selection-heading" className="text-base font-semibold">
        {title}
      </h3>
      <div className="flex flex-wrap items-center gap-3">
        <TimelineSelectionBar selection={selection} />
        <Button variant="secondary" size="sm" disabled={selection.busy} onClick={reset}>
          {t('timelineSelection.demoReset')}
        </Button>
      </div>
      <Specimens name="TimelineList, MomentDayTimeline" column="20rem">
        <TimelineList {...list} />
        <MomentDayTimeline {...list} />
      </Specimens>
      {selection.dialog}
    </section>
  );
}

import { useState } from 'react';
import type { Moment } from '#records/moments/moment.ts';
import { groupMomentsByDay } from '#features/moments/timeline/groupMomentsByDay.ts';
import { MomentDayTimeline } from '../dayTimeline/MomentDayTimeline.tsx';
import { TimelineList } from '#features/moments/timeline/TimelineList.tsx';
import { TimelineSelectionBar } from '#features/moments/timeline/selection/TimelineSelectionBar.tsx';
import { useTimelineSelection } from '#features/moments/timeline/selection/useTimelineSelection.ts';
import { Button } from '#ui/base/Button.tsx';
import { sampleMoment } from '../sampleMoment.ts';
import { Specimens } from './Specimens.tsx';

const sampleMoments = (): Moment[] =>
  [1, 2, 3].map((number, index) => {
    const time = new Date(2026, 9, 21, 10, index * 10).toISOString();
    return sampleMoment({
      id: -number,
      title: `时间轴多选 ${number}`,
      type: 'note',
      occurred_at: time,
      created_at: time,
    });
  });

const doNothing = () => {};

/** Choosing and deleting several records at once, in both forms of the timeline. */
export function TimelineSelectionDemo() {
  const [moments, setMoments] = useState(sampleMoments);
  const selection = useTimelineSelection({
    moments,
    onDelete: async (removed) =>
      setMoments((current) => current.filter(({ id }) => id !== removed)),
  });
  const list = {
    sections: groupMomentsByDay(moments),
    desktop: false,
    aiTitles: {},
    selection,
    onOpen: doNothing,
    onDelete: doNothing,
  };
  function reset() {
    selection.cancel();
    setMoments(sampleMoments());
  }
  return (
    <section
      id="timeline-selection-demo"
      aria-labelledby="timeline-selection-heading"
      className="grid scroll-mt-6 grid-cols-1 gap-6"
    >
      <h3 id="timeline-selection-heading" lang="zh-CN" className="text-base font-semibold">
        时间轴多选
      </h3>
      <div className="flex flex-wrap items-center gap-3">
        <TimelineSelectionBar selection={selection} />
        <Button variant="secondary" size="sm" disabled={selection.busy} onClick={reset}>
          重置示例记录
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

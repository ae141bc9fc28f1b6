/*
 * Keeps the ticks of sample tasks in component state and lays them over a document when it is
 * drawn. `tick` records a status and `ticked` returns a copy that shows it, so the document passed
 * in stays unchanged and the ticks are gone after unmounting.
 */
import { useState } from 'react';
import type { SummaryDocument, SummaryTask } from './model/records.ts';

type TaskStatus = SummaryTask['status'];

/** Lets the user tick the tasks of sample summaries. Nothing of it is sent. */
export function useSampleTasks() {
  // Keyed by section and task, such as "s1/t2", so equal task ids in two sections stay apart. A
  // task without an entry keeps its own status.
  const [statuses, setStatuses] = useState<Record<string, TaskStatus>>({});
  return {
    ticked: (document: SummaryDocument): SummaryDocument => ({
      ...document,
      sections: document.sections.map((section) =>
        section.kind === 'todo'
          ? {
              ...section,
              tasks: section.tasks.map((task) => ({
                ...task,
                status: statuses[`${section.id}/${task.id}`] ?? task.status,
              })),
            }
          : section,
      ),
    }),
    // The updater form builds on the latest state, so several ticks before the next render are all
    // kept.
    tick: (sectionId: string, taskId: string, status: TaskStatus) =>
      setStatuses((kept) => ({ ...kept, [`${sectionId}/${taskId}`]: status })),
  };
}

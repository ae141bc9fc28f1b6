/*
 * Shows a given summary whose tasks can be ticked without changing the document. Ticks are kept in
 * the state of the component and laid over the tasks at each render, so they are gone once it is
 * removed.
 */
import { useState } from 'react';
import type { SummaryDocument, SummaryTask } from '#models/summary/records.ts';
import { SummaryDocumentCard } from './SummaryDocumentCard.tsx';

interface SampleSummaryCardProps {
  document: SummaryDocument;
  maxColumns?: number;
}

/** Shows an invented summary as an example. The user can tick its tasks, but this isn't saved. */
export function SampleSummaryCard({ document, maxColumns }: SampleSummaryCardProps) {
  // Holds only the tasks that the user has changed, by id. Any other task keeps the status from
  // the document.
  const [statuses, setStatuses] = useState<Record<string, SummaryTask['status']>>({});
  const sections = document.sections.map((section) =>
    section.kind === 'todo'
      ? {
          ...section,
          tasks: section.tasks.map((task) => ({
            ...task,
            status: statuses[task.id] ?? task.status,
          })),
        }
      : section,
  );
  return (
    <SummaryDocumentCard
      document={{ ...document, sections }}
      showTitle
      animateEntrance={false}
      maxColumns={maxColumns}
      onTaskStatusChange={(_section, taskId, status) =>
        setStatuses((kept) => ({ ...kept, [taskId]: status }))
      }
    />
  );
}

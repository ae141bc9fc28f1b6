import '#base/unbuilt.ts';
import type { ReactNode } from 'react';
import { CompletionIcon } from '#ui/motion/CompletionIcon.tsx';
import type { SummaryDocument, SummarySection, SummaryTask } from '../model/records.ts';

export type ChangeTaskStatus = (
  sectionId: string,
  taskId: string,
  status: SummaryTask['status'],
) => void;

export interface TableOfContentsControl {
  collapsed: boolean;
  onToggle: () => void;
}

interface SummaryDocumentCardProps {
  document?: SummaryDocument;
  /** The short summary of the moment. */
  summary?: string;
  momentTitle?: string;
  /** Comes before the first section. */
  leadingSection?: ReactNode;
  layout?: 'columns' | 'single';
  animateEntrance?: boolean;
  maxColumns?: number;
  showTableOfContents?: boolean;
  /** For a host that folds the table of contents itself. */
  tableOfContentsControl?: TableOfContentsControl;
  /** A meeting names its participants above everything else. */
  appearance?: 'meeting';
  /** Says that a machine wrote the text. */
  aiNotice?: boolean;
  onTaskStatusChange?: ChangeTaskStatus;
  /** The task whose change is on its way. */
  busyTaskId?: string;
}

function linesOf(section: SummarySection): string[] {
  if (section.kind === 'full_content') return [section.content];
  if (section.kind === 'decisions') return section.decisions.map(({ title }) => title);
  if (section.kind === 'risks_issues') return section.items.map(({ title }) => title);
  return [];
}

const TaskLine = ({ task, onToggle }: { task: SummaryTask; onToggle?: () => void }) => (
  <button
    type="button"
    aria-pressed={task.status === 'completed'}
    disabled={!onToggle}
    className="flex items-center gap-2 rounded-sm text-left pointer-coarse:min-h-11"
    onClick={onToggle}
  >
    <CompletionIcon completed={task.status === 'completed'} />
    {task.content}
    <span className="text-muted">{task.assignee}</span>
  </button>
);

/** A summary to read. */
export const SummaryDocumentCard = ({
  document,
  leadingSection,
  onTaskStatusChange,
}: SummaryDocumentCardProps) => (
  <div className="grid gap-5">
    {leadingSection}
    {document?.sections.map((section) => (
      <section key={section.id} className="grid justify-items-start gap-1">
        <h3 className="text-xs font-semibold text-accent">{section.title}</h3>
        {linesOf(section).map((line) => (
          <p key={line}>{line}</p>
        ))}
        {section.kind === 'todo' &&
          section.tasks.map((task) => (
            <TaskLine
              key={task.id}
              task={task}
              onToggle={
                onTaskStatusChange &&
                (() =>
                  onTaskStatusChange(
                    section.id,
                    task.id,
                    task.status === 'completed' ? 'pending' : 'completed',
                  ))
              }
            />
          ))}
      </section>
    ))}
  </div>
);

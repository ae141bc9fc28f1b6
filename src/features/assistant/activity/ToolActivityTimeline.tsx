/*
 * Shows a collapsible summary of the tool calls behind an answer, with one row for each group of
 * calls. The calls are grouped anew on each render, and the header is derived from the groups: the
 * current step while the answer runs, the number of calls afterwards. Steps that read files but
 * name no paths are filled in from the reads that the desktop store has recorded for the same
 * project and time.
 */
import { useId, useState } from 'react';
import { useDesktopProjectStore } from '#features/projects/device/desktopProjectStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import type { ProfileChatToolCall } from '../chat/records.ts';
import { ToolStepRow } from './ToolStepRow.tsx';
import { fileToolKind, groupToolSteps, type ToolStep } from './toolSteps.ts';

interface ToolActivityTimelineProps {
  calls?: ProfileChatToolCall[];
  /** Set while the answer is still arriving. */
  running: boolean;
  /** Set when the user has stopped the answer. */
  stopped?: boolean;
  /**
   * Selects which recorded reads belong to this answer, and lets the rows open their files.
   * Without it, no recorded reads are shown.
   */
  projectId?: string;
  /** The time in which the assistant worked on the answer, in milliseconds since the epoch. */
  window?: { from: number; to: number };
}

const none: ProfileChatToolCall[] = [];

/**
 * Adds up calls, not rows: steps with the counts 2 and 1 give 3.
 */
const countOf = (steps: ToolStep[]): number => steps.reduce((sum, { count }) => sum + count, 0);

/** Lists the steps that the assistant takes for an answer. */
export function ToolActivityTimeline({
  calls = none,
  running,
  stopped = false,
  projectId,
  window,
}: ToolActivityTimelineProps) {
  const { t } = useTranslation();
  const listId = useId();
  // Undefined until the user clicks the header. Until then the list follows `running`, so it is
  // open during the answer and closes at its end. After a click, the user's choice wins in both
  // phases.
  const [chosen, setChosen] = useState<boolean>();
  const steps = groupToolSteps(calls);
  // This calls a hook, so it has to stay above the early return for an empty list.
  const localReads = useLocalReads(projectId, window);
  if (steps.length === 0) return null;

  const expanded = chosen ?? running;
  // Prefers the latest step that is still running, and falls back to the last step between two
  // calls. The list can't be empty here, so `at(-1)` finds a step.
  const current = steps.findLast(({ status }) => status === 'running') ?? steps.at(-1)!;
  const total = countOf(steps);
  const failed = countOf(steps.filter(({ status }) => status === 'failed'));
  const title = t('ui2.threadView.activity.title');
  return (
    <div className="text-sm">
      <button
        type="button"
        aria-expanded={expanded}
        aria-controls={listId}
        className="vl-reach flex max-w-full items-center gap-1.5 text-muted hover:text-ink"
        onClick={() => setChosen(!expanded)}
      >
        <ChevronRightIcon
          size={14}
          className={cn('shrink-0 transition-transform duration-200', expanded && 'rotate-90')}
        />
        <span className="font-medium">{title}</span>
        {running ? (
          <>
            <Spinner size={13} />
            <span className="min-w-0 truncate">{current.label}</span>
          </>
        ) : (
          <span className="text-faint">
            {total === 1 ? current.label : t('ui2.threadView.activity.steps', { count: total })}
          </span>
        )}
        {failed > 0 && (
          <span className="shrink-0 text-danger">
            {t('ui2.threadView.activity.failed', { count: failed })}
          </span>
        )}
      </button>
      {expanded && (
        <ol
          id={listId}
          aria-label={title}
          className="mt-1.5 ml-[6.5px] flex flex-col gap-2 border-l border-line py-1 pl-4"
        >
          {steps.map((step) => {
            // Paths reported by the calls themselves take precedence. The recorded reads aren't
            // tied to a single call, so every reading step without paths gets the same list.
            const readsFiles = step.paths.length === 0 && fileToolKind(step.tools) === 'read';
            return (
              <ToolStepRow
                key={step.key}
                step={readsFiles ? { ...step, paths: localReads } : step}
                unfinished={running ? undefined : stopped ? 'cancelled' : 'unfinished'}
                projectId={projectId}
              />
            );
          })}
        </ol>
      )}
    </div>
  );
}

/** Returns the paths of the project's files that the assistant has read on this computer during the given time. */
function useLocalReads(projectId?: string, window?: { from: number; to: number }): string[] {
  const reads = useDesktopProjectStore(({ localReads }) => localReads);
  if (!projectId || !window) return [];
  // Both ends of the time count, so a read at exactly `window.from` or `window.to` is included.
  const during = reads.filter(
    (read) => read.projectId === projectId && read.at >= window.from && read.at <= window.to,
  );
  // A file that was read several times appears once, at the place of its first read.
  return [...new Set(during.map(({ path }) => path))];
}

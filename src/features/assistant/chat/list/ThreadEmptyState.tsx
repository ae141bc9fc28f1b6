/*
 * Fills an empty workspace thread with suggestions. If the name of a project is known, they are
 * fixed tasks whose prompts are sent as questions; otherwise they are the quick starts from the
 * parent, with starter questions above them. Both sources are mapped to the same shape, so the
 * list that renders them only calls `run` and doesn't know where a suggestion came from.
 */
import { useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  BriefcaseIcon,
  FileTextIcon,
  FolderOpenIcon,
  type IconComponent,
  ListChecksIcon,
  NotebookTextIcon,
} from '#ui/icons/icons.ts';
import { useProjectName } from '../threads/useProjectName.ts';
import type { QuickStart } from './quickStarts.ts';
import { StarterQuestions } from './StarterQuestions.tsx';

interface ThreadEmptyStateProps {
  projectId?: string;
  quickStarts: QuickStart[];
  /** Set while a question is being prepared or answered. */
  disabled: boolean;
  onQuickStart: (quickStart: QuickStart) => void;
  onAsk: (question: string, starterId?: string) => void;
}

/**
 * The common shape of project tasks and quick starts. `title` is already translated, and `run`
 * carries everything that the click needs.
 */
interface Suggestion {
  key: string;
  icon: IconComponent;
  title: string;
  run: () => void;
}

/**
 * Each key selects two texts: `files`, for example, reads `projectTasks.files.title` for the
 * button and `projectTasks.files.prompt` for the question. `as const` keeps the keys as literal
 * types instead of plain strings.
 */
const projectTasks = [
  { key: 'summary', icon: NotebookTextIcon },
  { key: 'files', icon: FolderOpenIcon },
  { key: 'updateDoc', icon: FileTextIcon },
  { key: 'todos', icon: ListChecksIcon },
] as const;

/**
 * Six suggestions show four and a button for the rest, while exactly four show no button. The
 * project tasks fit without one, so a fifth would bring it up.
 */
const shownAtFirst = 4;

function Suggestions({ suggestions, disabled }: { suggestions: Suggestion[]; disabled: boolean }) {
  const { t } = useTranslation();
  // Links the button to the section that it expands, and stays unique if several lists are on the
  // page.
  const id = useId();
  const [expanded, setExpanded] = useState(false);
  const label = t('ui2.threadView.empty.suggestions');
  return (
    <div className="grid w-full justify-items-center gap-2">
      <p className="text-xs text-muted">{label}</p>
      <section id={id} aria-label={label} className="grid w-full gap-2 sm:grid-cols-2">
        {suggestions
          .slice(0, expanded ? undefined : shownAtFirst)
          .map(({ key, icon: Icon, title, run }) => (
            <button
              key={key}
              type="button"
              disabled={disabled}
              className="vl-chat-suggestion"
              onClick={run}
            >
              <Icon size={17} className="mt-0.5 shrink-0 text-accent" />
              {title}
            </button>
          ))}
      </section>
      {suggestions.length > shownAtFirst && (
        <Button
          variant="link"
          size="sm"
          className="text-muted pointer-coarse:mt-2"
          aria-expanded={expanded}
          aria-controls={id}
          onClick={() => setExpanded(!expanded)}
        >
          {t(expanded ? 'ui2.shell.sidebar.showLess' : 'ui2.shell.sidebar.showMore')}
        </Button>
      )}
    </div>
  );
}

/** Shows suggestions in a workspace thread that has no messages yet. */
export function ThreadEmptyState({
  projectId,
  quickStarts,
  disabled,
  onQuickStart,
  onAsk,
}: ThreadEmptyStateProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const projectName = useProjectName(projectId);
  // Depends on the name, not on the id: a thread with a project id but no name yet gets the quick
  // starts and the general title.
  const suggestions = projectName
    ? projectTasks.map(({ key, icon }) => ({
        key,
        icon,
        title: t(`ui2.threadView.empty.projectTasks.${key}.title`),
        // Sends the translated prompt, not the title, and without a starter id, because it isn't
        // one of the starter questions.
        run: () => onAsk(t(`ui2.threadView.empty.projectTasks.${key}.prompt`)),
      }))
    : quickStarts.map((quickStart) => ({
        key: quickStart.key,
        icon: quickStart.icon,
        title: t(`assistant.quickStart.${quickStart.key}`),
        run: () => onQuickStart(quickStart),
      }));
  return (
    <section aria-labelledby={titleId} className="vl-chat-welcome">
      {!projectName && <BriefcaseIcon size={30} strokeWidth={1.5} className="text-faint" />}
      <h2 id={titleId} className="text-center text-2xl font-semibold text-balance">
        {projectName
          ? t('ui2.threadView.empty.projectTitle', { name: projectName })
          : t('ui2.shell.workspace.workTitle')}
      </h2>
      {!projectName && <StarterQuestions disabled={disabled} onPick={onAsk} />}
      {suggestions.length > 0 && <Suggestions suggestions={suggestions} disabled={disabled} />}
    </section>
  );
}

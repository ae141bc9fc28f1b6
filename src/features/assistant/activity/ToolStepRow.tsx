/*
 * Renders one step of the timeline: an icon for its state or kind, its label, how often it was
 * repeated, its first error and the files it touched. A step that is still marked as running after
 * the answer has ended is presented as cancelled, so that its spinner doesn't turn forever. The
 * caller signals this through `unfinished`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { toStepErrorInfo } from '#transport/failures/errorInfo.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import {
  AlertIcon,
  BanIcon,
  BookOpenTextIcon,
  BrainIcon,
  FileTextIcon,
  FolderOpenIcon,
  GlobeIcon,
  type IconComponent,
  PencilLineIcon,
  SearchIcon,
  WrenchIcon,
} from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import { ActivityFileList } from './ActivityFileList.tsx';
import { fileToolKind, type StepKind, type ToolStep } from './toolSteps.ts';

/**
 * The `Record` type makes the compiler demand an icon for each new `StepKind`.
 */
const icons: Record<StepKind, IconComponent> = {
  search: SearchIcon,
  read: BookOpenTextIcon,
  web: GlobeIcon,
  local: FolderOpenIcon,
  file: FileTextIcon,
  write: PencilLineIcon,
  memory: BrainIcon,
  other: WrenchIcon,
};

/**
 * Turns the status of a step back into the status names of calls, because the translations are
 * stored under those: `done` is read out as `succeeded`.
 */
const spokenStatus = { running: 'started', failed: 'failed', done: 'succeeded' } as const;

interface ToolStepRowProps {
  step: ToolStep;
  /** Why the step was never finished. Undefined while the answer is still arriving. */
  unfinished?: 'cancelled' | 'unfinished';
  projectId?: string;
}

export function ToolStepRow({ step, unfinished, projectId }: ToolStepRowProps) {
  const { t } = useTranslation();
  const { kind, label, count, status, tools, errors, paths } = step;
  // Steps that are done or failed keep their status, whatever `unfinished` says.
  const isCancelled = status === 'running' && unfinished !== undefined;
  // Undefined for tools that don't work on local files. The row then shows no file list, even if
  // the step has paths.
  const files = fileToolKind(tools);
  return (
    <li className="flex gap-2" data-status={isCancelled ? 'cancelled' : status}>
      <span className="flex h-[1.55em] shrink-0 items-center text-faint">
        <StepIcon kind={kind} status={isCancelled ? 'cancelled' : status} />
      </span>
      <div className="min-w-0 flex-1">
        <p className="wrap-anywhere">
          {label}
          {count > 1 && <span className="text-muted tabular-nums"> ×{count}</span>}
          {isCancelled ? (
            <span className="text-faint"> · {t(`ui2.threadView.turn.${unfinished}`)}</span>
          ) : (
            <span className="sr-only"> {t(`assistant.toolStatus.${spokenStatus[status]}`)}</span>
          )}
        </p>
        {errors[0] && <ToolErrorLine error={errors[0]} />}
        {files && paths.length > 0 && (
          <ActivityFileList kind={files} paths={paths} projectId={projectId} />
        )}
      </div>
    </li>
  );
}

interface StepIconProps {
  kind: StepKind;
  status: ToolStep['status'] | 'cancelled';
}

/**
 * The state goes before the kind: the icon of the kind appears only once the step is done.
 */
function StepIcon({ kind, status }: StepIconProps) {
  if (status === 'running') return <Spinner size={14} />;
  if (status === 'failed') return <AlertIcon size={14} className="text-danger" />;
  if (status === 'cancelled') return <BanIcon size={14} />;
  const Icon = icons[kind];
  return <Icon size={14} />;
}

/**
 * Shows the readable message for an error. The button for copying the diagnostics appears only if
 * that message differs from the raw error, since otherwise the user already sees the full text.
 */
function ToolErrorLine({ error }: { error: string }) {
  const { message, diagnostics } = toStepErrorInfo(error);
  return (
    <p className="text-xs text-danger wrap-anywhere">
      {message}
      {message !== error && (
        <>
          {' · '}
          <DiagnosticsCopyButton text={diagnostics} className="text-muted underline" />
        </>
      )}
    </p>
  );
}

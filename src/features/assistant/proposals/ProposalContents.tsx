import { useEffect, useId, useState } from 'react';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import { useAssistantStore } from '../settings/assistantStore.ts';
import { describeRoutineTrigger } from '../settings/describeRoutineTrigger.ts';
import type { ArgumentRow } from './argumentRows.ts';
import { type ProposalDescription, shownRows } from './describeProposal.ts';
import { DetailsToggle } from './DetailsToggle.tsx';
import { LocalWritePreview } from './LocalWritePreview.tsx';
import { toolName } from './proposedTool.ts';
import { scriptCommand } from './scriptCommand.ts';

interface ArgumentListProps {
  id: string;
  rows: ArgumentRow[];
  /** Set when long values are shown completely. */
  inFull: boolean;
  /** Set when the title and the content are shown as in a note. */
  asNote: boolean;
}

const isNoteText = ({ path }: ArgumentRow): boolean => path === 'title' || path === 'content';

/** Lists the fields that the tool would set, with their values. */
const ArgumentList = ({ id, rows, inFull, asNote }: ArgumentListProps) => (
  <dl id={id} className="flex flex-col gap-2">
    {rows.map((row) => {
      const inNote = asNote && isNoteText(row);
      return (
        <div key={row.path} className={cn('gap-x-4', !inNote && 'items-baseline sm:flex')}>
          <dt className={inNote ? 'sr-only' : 'w-28 shrink-0 text-xs text-muted'}>{row.label}</dt>
          <dd className="min-w-0 flex-1">
            <ArgumentValue row={row} inFull={inFull} inNote={inNote} />
          </dd>
        </div>
      );
    })}
  </dl>
);

interface ArgumentValueProps {
  row: ArgumentRow;
  inFull: boolean;
  inNote: boolean;
}

function ArgumentValue({
  row: { path, label, value, cleared },
  inFull,
  inNote,
}: ArgumentValueProps) {
  if (inNote && path === 'content')
    return (
      <MarkdownView
        markdown={value}
        label={label}
        className={cn('vl-u2-md--small', !inFull && 'max-h-[4.8em] overflow-hidden')}
      />
    );
  return (
    <span
      className={cn(
        'whitespace-pre-wrap wrap-anywhere',
        !inFull && 'line-clamp-3',
        inNote && 'font-semibold',
        cleared && 'text-danger',
      )}
    >
      {value}
    </span>
  );
}

/** Shows the routine that the proposal would enable. */
function RoutinePreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const { routines: available } = useAssistantCapabilities();
  const { routine_id: id } = proposal.arguments;
  const routines = useAssistantStore((store) => store.routines);
  const loadRoutines = useAssistantStore((store) => store.loadRoutines);
  const routine = routines?.find(({ routine_id }) => routine_id === id);
  // Whether the list is older than the routine or its current state.
  const outdated =
    routines !== undefined && (!routine || (proposal.status === 'executed' && !routine.enabled));
  useEffect(() => {
    if (available) loadRoutines(outdated).catch(() => undefined);
  }, [available, outdated, loadRoutines]);
  if (!routine) return null;

  const lines = [
    [t('assistant.settings.routines.form.name'), routine.name],
    [
      t('assistant.settings.routines.form.trigger'),
      describeRoutineTrigger(routine.trigger, t, deviceTimeZone()),
    ],
    [t('assistant.settings.routines.form.instructions'), routine.instructions],
  ];
  return (
    <dl className="flex flex-col gap-2">
      {lines.map(([label, value], index) => (
        <div key={label} className="items-baseline gap-x-4 sm:flex">
          <dt className="w-28 shrink-0 text-xs text-muted">{label}</dt>
          <dd className="min-w-0 flex-1 whitespace-pre-wrap wrap-anywhere">
            {index === 0 ? <strong className="font-semibold">{value}</strong> : value}
          </dd>
        </div>
      ))}
    </dl>
  );
}

const defaultTimeout = 120;

/** Shows the command that would run on the user's computer. */
function ScriptRunPreview({ proposal }: { proposal: ProfileChatToolProposal }) {
  const { t } = useTranslation();
  const { arguments: values, status } = proposal;
  const count = typeof values.timeout_sec === 'number' ? values.timeout_sec : defaultTimeout;
  return (
    <>
      <pre className="max-h-80 overflow-auto rounded-md bg-surface px-3 py-2.5 font-mono text-xs leading-5 whitespace-pre-wrap wrap-anywhere">
        {scriptCommand(values)}
      </pre>
      <p className="text-xs text-muted">{t('proposalPreview.scriptRun.timeout', { count })}</p>
      {status === 'pending' && (
        <p className="text-xs text-muted">{t('proposalPreview.scriptRun.note')}</p>
      )}
    </>
  );
}

interface ProposalContentsProps {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
}

/** Shows the file, the command or the fields that a proposed action would write, run or change. */
export function ProposalContents({ proposal, description }: ProposalContentsProps) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const listId = useId();
  const { writesFile, runsScript, consequential, rows, isLong, createsMoment } = description;
  const toggle = { expanded, controls: listId, onToggle: () => setExpanded(!expanded) };

  if (writesFile) return <LocalWritePreview proposal={proposal} />;
  if (runsScript) return <ScriptRunPreview proposal={proposal} />;
  // Show every field as long as the user has to decide.
  const isOpen = consequential || proposal.status === 'pending';
  const showsAll = expanded || !consequential;
  return (
    <>
      {toolName(proposal.tool) === 'routine_enable' && <RoutinePreview proposal={proposal} />}
      {!isOpen && rows.length > 0 && (
        <DetailsToggle {...toggle}>
          {t(expanded ? 'proposalPreview.less' : 'proposalPreview.details')}
        </DetailsToggle>
      )}
      {(isOpen || expanded) && rows.length > 0 && (
        <ArgumentList
          id={listId}
          rows={showsAll ? rows : rows.slice(0, shownRows)}
          inFull={expanded || !isLong}
          asNote={createsMoment}
        />
      )}
      {isOpen && isLong && (
        <DetailsToggle {...toggle}>
          {t(expanded ? 'proposalPreview.less' : 'proposalPreview.more')}
        </DetailsToggle>
      )}
    </>
  );
}

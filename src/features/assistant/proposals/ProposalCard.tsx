import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import {
  CalendarClockIcon,
  CheckIcon,
  ChevronUpIcon,
  FilePenIcon,
  type IconComponent,
  NotebookPenIcon,
  ShieldAlertIcon,
  TerminalIcon,
  WandSparklesIcon,
} from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalError } from '../chat/threads/thread.ts';
import { describeProposal, type ProposalDescription } from './describeProposal.ts';
import { DestinationButton } from './DestinationButton.tsx';
import type { ProposalAnswers } from './proposalAnswers.ts';
import { ProposalContents } from './ProposalContents.tsx';
import { ProposalDecision } from './ProposalDecision.tsx';
import { ProposalFailure } from './ProposalFailure.tsx';
import { isConsequential } from './proposedTool.ts';
import { SettledProposal } from './SettledProposal.tsx';

const icons: Record<ProposalDescription['icon'], IconComponent> = {
  danger: ShieldAlertIcon,
  done: CheckIcon,
  script: TerminalIcon,
  file: FilePenIcon,
  summary: WandSparklesIcon,
  routine: CalendarClockIcon,
  note: NotebookPenIcon,
  other: NotebookPenIcon,
};

interface ProposalCardProps extends ProposalAnswers {
  proposal: ProfileChatToolProposal;
  /** Set while the user's decision is being sent or executed. */
  resolving: boolean;
  /** Set when the user's decision is to discard the proposal. */
  discarding?: boolean;
  /** Set when the buttons must be disabled. */
  busy: boolean;
  /** Set when the card is in a thread of the workspace. */
  thread?: boolean;
  failure?: ProposalError;
}

/**
 * Returns what the card shows: the buttons for the user's decision, that the action is being executed, why it has failed,
 * or its outcome. While a decision is being sent, the card stays `undecided`.
 */
function cardStateOf(
  { status }: ProfileChatToolProposal,
  resolving: boolean,
  hasFailure: boolean,
): 'undecided' | 'executing' | 'failed' | 'settled' {
  // The action is done, and only the response was lost. Don't offer a retry, because it would execute the action twice.
  const isDone = status === 'executed' || status === 'discarded';
  if (hasFailure && !resolving && !isDone) return 'failed';
  if (status === 'pending') return 'undecided';
  return resolving || status === 'executing' ? 'executing' : 'settled';
}

/** Shows exactly what the assistant wants to do, with buttons to approve or discard the action. */
export function ProposalCard({
  proposal,
  resolving,
  discarding = false,
  busy,
  thread = false,
  failure,
  ...actions
}: ProposalCardProps) {
  const { t } = useTranslation();
  const [opened, setOpened] = useState(false);
  const { status, destructive } = proposal;
  const description = describeProposal(proposal);
  const Icon = icons[description.icon];
  const state = cardStateOf(proposal, resolving, failure?.proposalId === proposal.proposal_id);
  const statusText = (() => {
    if (resolving) return t('assistant.proposal.status.executing');
    if (status === 'pending') return t('proposalPreview.pending');
    return t(`assistant.proposal.status.${status}`);
  })();

  const border = (() => {
    if (destructive || state === 'failed') return 'border-danger/45';
    return state === 'undecided' ? 'border-accent/50' : 'border-line';
  })();

  if (state === 'settled' && !opened)
    return (
      <SettledProposal
        proposal={proposal}
        description={description}
        statusText={statusText}
        onOpen={() => setOpened(true)}
      />
    );

  return (
    <section
      aria-label={description.title}
      aria-busy={resolving || undefined}
      className={cn('flex flex-col gap-3 rounded-lg border bg-panel p-4 text-sm shadow-sm', border)}
    >
      <header className="flex items-start gap-2.5">
        <Icon
          size={18}
          className={cn('mt-0.5 shrink-0', destructive ? 'text-danger' : 'text-accent')}
        />
        <h2
          className={cn(
            'min-w-0 flex-1 font-semibold wrap-anywhere',
            !isConsequential(proposal) && 'line-clamp-3',
          )}
        >
          {description.title}
        </h2>
        {state === 'settled' ? (
          <button
            type="button"
            aria-expanded
            className="vl-reach flex shrink-0 items-center gap-1 text-xs leading-5 text-muted hover:text-ink"
            onClick={() => setOpened(false)}
          >
            {statusText}
            <ChevronUpIcon size={14} />
          </button>
        ) : (
          <span className="shrink-0 text-xs leading-5 text-muted">{statusText}</span>
        )}
      </header>
      {description.identity && <p className="text-muted">{description.identity}</p>}
      <ProposalContents proposal={proposal} description={description} />
      {state === 'failed' && (
        <ProposalFailure {...{ proposal, description, busy }} failure={failure!} {...actions} />
      )}
      {state === 'undecided' && (
        <ProposalDecision
          {...{ proposal, description, resolving, discarding, busy, thread }}
          onResolve={actions.onResolve}
        />
      )}
      <DestinationButton proposal={proposal} className="self-end" />
    </section>
  );
}

import { isOpenProposal, type ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalError } from '../chat/threads/thread.ts';
import { isMomentDraftWithoutContent } from './momentDraft.ts';
import type { ProposalAnswers } from './proposalAnswers.ts';
import { ProposalCard } from './ProposalCard.tsx';

interface ProposalListProps extends ProposalAnswers {
  proposals: ProfileChatToolProposal[];
  /** The id of the proposal for which the user's decision is being sent. */
  resolvingId?: string;
  /** Set when this decision is to discard the proposal. */
  discarding?: boolean;
  /** Set while the thread is being saved as a note. */
  savingThread?: boolean;
  disabled?: boolean;
  /** Set to show earlier proposals instead of those that need a decision. */
  history?: boolean;
  thread?: boolean;
  failure?: ProposalError;
}

/** Lists the proposals that need the user's decision, or the earlier ones. */
export function ProposalList({
  proposals,
  resolvingId,
  savingThread = false,
  disabled = false,
  history = false,
  ...card
}: ProposalListProps) {
  const isResolving = ({ proposal_id: id }: ProfileChatToolProposal) => id === resolvingId;
  const shown = proposals.filter((proposal) =>
    history
      ? isResolving(proposal) || !isOpenProposal(proposal)
      : isOpenProposal(proposal) && !isMomentDraftWithoutContent(proposal),
  );
  if (shown.length === 0) return null;

  const isAnyResolving = resolvingId !== undefined || savingThread;
  return (
    <div aria-live="polite" className="flex min-w-0 flex-col gap-3">
      {shown.map((proposal) => {
        const executing = proposal.status === 'executing';
        const resolving = isResolving(proposal) || (!history && (savingThread || executing));
        const busy = disabled || (history ? isResolving(proposal) : isAnyResolving || executing);
        return (
          <ProposalCard
            key={proposal.proposal_id}
            proposal={proposal}
            resolving={resolving}
            busy={busy}
            {...card}
          />
        );
      })}
    </div>
  );
}

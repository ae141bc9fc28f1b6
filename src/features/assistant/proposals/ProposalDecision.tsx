/*
 * Renders the two answers to a proposal and reports the chosen one through onResolve; it keeps no
 * state of its own. Approving passes on the same arguments object that came with the proposal, so
 * the action approved is the one described. The caller's flags decide which button shows progress
 * and which is blocked.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalDescription } from './describeProposal.ts';
import type { ProposalAnswers } from './proposalAnswers.ts';

interface ProposalDecisionProps extends Pick<ProposalAnswers, 'onResolve'> {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
  resolving: boolean;
  discarding: boolean;
  busy: boolean;
  thread: boolean;
}

/** Shows the buttons that approve or discard a proposal, below warnings about deletions and missing values. */
export function ProposalDecision({
  proposal,
  description: { missing, approve },
  resolving,
  discarding,
  busy,
  thread,
  onResolve,
}: ProposalDecisionProps) {
  const { t } = useTranslation();
  const { proposal_id: id, destructive, arguments: values } = proposal;
  // ProposalList passes one discarding flag along with every card, so it counts only together with
  // resolving. With resolving and discarding both set, the discard button shows loading and stays
  // enabled, while busy disables the approve button. An executing proposal that isn't being
  // discarded shows loading on approve instead.
  const isDiscarding = resolving && discarding;
  const isApproving = resolving && !discarding;
  return (
    <>
      {destructive && (
        <p className="flex gap-2 text-danger">
          <AlertIcon size={16} className="mt-0.5 shrink-0" />
          {t('proposalPreview.destructive')}
        </p>
      )}
      {missing && <Notice tone="warn">{missing}</Notice>}
      <div className="flex flex-wrap justify-end gap-2">
        <Button
          variant="secondary"
          size="sm"
          disabled={busy && !isDiscarding}
          loading={isDiscarding}
          onClick={() => onResolve(id, 'discard')}
        >
          {thread ? t('assistant.proposal.discard') : t('common.cancel')}
        </Button>
        <Button
          variant={destructive ? 'danger' : 'primary'}
          size="sm"
          disabled={(busy && !isApproving) || missing !== undefined}
          loading={isApproving}
          onClick={() => onResolve(id, 'approve', values)}
        >
          {approve}
        </Button>
      </div>
    </>
  );
}

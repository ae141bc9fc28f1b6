/*
 * Offers two ways on after a failure, depending on whether the proposal is still pending. A
 * pending one can still be answered, so both buttons go through onResolve, as in ProposalDecision.
 * Any other status can't be approved again, so retrying hands the title to onReprompt, and giving
 * up only calls onDismissFailure.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { AlertIcon } from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import type { ProfileChatToolProposal } from '../chat/records.ts';
import type { ProposalError } from '../chat/threads/thread.ts';
import type { ProposalDescription } from './describeProposal.ts';
import type { ProposalAnswers } from './proposalAnswers.ts';

interface ProposalFailureProps extends ProposalAnswers {
  proposal: ProfileChatToolProposal;
  description: ProposalDescription;
  failure: ProposalError;
  busy: boolean;
}

/** Shows why an action has failed, and lets the user retry or give up. */
export function ProposalFailure({
  proposal,
  description: { title, missing },
  failure: { message, diagnostics },
  busy,
  onResolve,
  onReprompt,
  onDismissFailure,
}: ProposalFailureProps) {
  const { t } = useTranslation();
  const { proposal_id: id, arguments: values } = proposal;
  // Also decides when the buttons are blocked. Missing arguments matter only while pending,
  // because a reprompt sends the title and not the arguments. Giving up stays possible during
  // other work if the proposal isn't pending, since no decision about it has to be sent then.
  const pending = proposal.status === 'pending';
  return (
    <div role="alert" className="flex flex-col gap-3 rounded-md bg-danger/8 p-3">
      <div className="flex gap-2 text-danger">
        <AlertIcon size={16} className="mt-0.5 shrink-0" />
        <p className="min-w-0 wrap-anywhere">
          {message}{' '}
          {diagnostics && (
            <DiagnosticsCopyButton text={diagnostics} className="text-xs text-muted underline" />
          )}
        </p>
      </div>
      <div className="flex flex-wrap justify-end gap-2">
        <Button
          variant="secondary"
          size="sm"
          disabled={busy && pending}
          onClick={() => (pending ? onResolve(id, 'discard') : onDismissFailure())}
        >
          {t('ui2.threadView.proposal.giveUp')}
        </Button>
        <Button
          size="sm"
          disabled={busy || (pending && missing !== undefined)}
          onClick={() => (pending ? onResolve(id, 'approve', values) : onReprompt(title))}
        >
          {t('ui2.threadView.proposal.retry')}
        </Button>
      </div>
    </div>
  );
}

import type { JsonObject } from '@bufbuild/protobuf';

/** Callbacks for the user's decision about a proposal. */
export interface ProposalAnswers {
  onResolve: (
    proposalId: string,
    decision: 'approve' | 'discard',
    approvedArguments?: JsonObject,
  ) => void;
  /** Asks the assistant in a message to repeat a failed action. */
  onReprompt: (action: string) => void;
  onDismissFailure: () => void;
}

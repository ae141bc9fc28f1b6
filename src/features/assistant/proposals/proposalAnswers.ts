import type { JsonObject } from '@bufbuild/protobuf';

/** What the user can answer to a proposal. */
export interface ProposalAnswers {
  onResolve: (
    proposalId: string,
    decision: 'approve' | 'discard',
    approvedArguments?: JsonObject,
  ) => void;
  /** Asks the assistant in words for an action that did not end well. */
  onReprompt: (action: string) => void;
  onDismissFailure: () => void;
}

import { create } from '#schema/runtime.ts';
import { ListProfileChatToolProposalsResponseSchema } from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import type { ProfileChatToolProposal } from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';

/** By the id of their thread. */
export const proposalsOf = (state: State) =>
  new Collection(state, 'chat_proposals', ListProfileChatToolProposalsResponseSchema);

/** Keeps a proposal of a thread, in place of its earlier state. */
export function putProposal(
  state: State,
  uid: number,
  sessionId: string,
  proposal: ProfileChatToolProposal,
) {
  const all = proposalsOf(state).find(uid, sessionId)?.proposals ?? [];
  const place = all.findIndex(({ proposalId }) => proposalId === proposal.proposalId);
  const proposals = place < 0 ? [...all, proposal] : all.with(place, proposal);
  proposalsOf(state).put(
    uid,
    sessionId,
    create(ListProfileChatToolProposalsResponseSchema, { proposals }),
  );
  return proposal;
}

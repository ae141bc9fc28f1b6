import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { ListProfileChatToolProposalsResponseSchema } from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  type ProfileChatToolProposal,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { Collection } from '../core/collection.ts';
import type { State } from '../core/state.ts';

/** Proposals of each thread, by thread id. */
const collectionIn = (state: State) =>
  new Collection(state, 'chat_proposals', ListProfileChatToolProposalsResponseSchema);

export const proposalsOf = (state: State, uid: number, sessionId: string) =>
  collectionIn(state).find(uid, sessionId)?.proposals ?? [];

const put = (state: State, uid: number, sessionId: string, proposals: ProfileChatToolProposal[]) =>
  collectionIn(state).put(
    uid,
    sessionId,
    create(ListProfileChatToolProposalsResponseSchema, { proposals }),
  );

/** Adds the proposals of an answer to those of its thread. */
export function addProposals(
  state: State,
  uid: number,
  sessionId: string,
  added: ProfileChatToolProposal[],
) {
  if (added.length > 0)
    put(state, uid, sessionId, [...proposalsOf(state, uid, sessionId), ...added]);
}

/** Stores the new status of a proposal. Does nothing if the thread was deleted. */
export function settleProposal(
  state: State,
  uid: number,
  sessionId: string,
  id: string,
  status: ProfileChatToolProposalStatus,
) {
  const proposals = proposalsOf(state, uid, sessionId);
  const index = proposals.findIndex(({ proposalId }) => proposalId === id);
  if (index < 0) return;
  const resolved = { ...proposals[index]!, status, resolvedAt: timestampNow() };
  put(state, uid, sessionId, proposals.with(index, resolved));
}

/** Marks proposals as failed if their action was still running when the service stopped. */
export function failUnfinishedProposals(state: State) {
  const { EXECUTING, FAILED } = ProfileChatToolProposalStatus;
  for (const { uid, id, item } of collectionIn(state).all())
    for (const { proposalId, status } of item.proposals)
      if (status === EXECUTING) settleProposal(state, uid, id, proposalId, FAILED);
}

export const deleteProposals = (state: State, uid: number, sessionId: string) =>
  collectionIn(state).delete(uid, sessionId);

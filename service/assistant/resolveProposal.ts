/*
 * Carries out the user's decision about a proposal and records each step through `settleProposal`.
 * An approved proposal goes to EXECUTING and then to EXECUTED or FAILED; otherwise it ends as
 * DISCARDED.
 */
import {
  ProfileChatToolProposalDecision,
  type ResolveProfileChatToolProposalRequest,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  type ProfileChatToolProposal,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { type Answer, toolCall } from './planAnswer.ts';
import { settleProposal } from './proposals.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts, describeFailure } from './texts/assistantTexts.ts';
import { toolNamed } from './tools.ts';

/** Runs or discards a proposal, as the user has decided. Returns what the assistant says about the result. */
export async function resolveProposal(
  context: ServiceContext,
  { proposalId, server, tool, arguments: proposed = {} }: ProfileChatToolProposal,
  request: ResolveProfileChatToolProposalRequest,
  asker: QuestionContext,
): Promise<Answer> {
  const { uid, sessionId, language } = asker;
  const { DISCARDED, EXECUTING, EXECUTED, FAILED } = ProfileChatToolProposalStatus;
  const setStatus = (status: ProfileChatToolProposalStatus) =>
    settleProposal(context.state, uid, sessionId, proposalId, status);
  const { run, discard } = toolNamed(tool);

  // Any decision other than APPROVE discards, so an unset one never runs the tool.
  if (request.decision !== ProfileChatToolProposalDecision.APPROVE) {
    setStatus(DISCARDED);
    discard?.(context, proposed, asker);
    return {};
  }
  // Arguments in the request replace the proposed ones as a whole; the two are not merged.
  const chosen = request.arguments ?? proposed;
  // Store this status before the action runs, so that a second approval is refused.
  setStatus(EXECUTING);
  try {
    // Without `await`, a rejected run would escape the `catch` and the proposal would be marked as
    // executed.
    await run(context, chosen, asker);
  } catch (failure) {
    // Stored before the rethrow, so that the proposal doesn't stay in EXECUTING. Only an
    // `HttpError` is told to the user as an answer; other failures go on to the caller.
    setStatus(FAILED);
    if (!(failure instanceof HttpError)) throw failure;
    const toolCalls = [toolCall(tool, server, failure.message)];
    return { answer: describeFailure(language, failure), toolCalls };
  }
  setStatus(EXECUTED);
  return { answer: assistantTexts[language].done, toolCalls: [toolCall(tool, server)] };
}

import { randomUUID } from 'node:crypto';
import type { JsonObject } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ProfileChatToolProposalSchema,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { ServiceContext } from '../controller.ts';
import { type ProposableAction, actions } from './actions.ts';
import { findRequest } from './findRequest.ts';
import type { QuestionContext } from './questionContext.ts';

const proposalOf = (
  { server = 'vorlane', tool, summary, required, destructive }: ProposableAction,
  chosen: JsonObject,
) =>
  create(ProfileChatToolProposalSchema, {
    proposalId: randomUUID(),
    server,
    tool,
    summary,
    arguments: chosen,
    inputSchema: { type: 'object', required },
    destructive,
    status: ProfileChatToolProposalStatus.PENDING,
    createdAt: timestampNow(),
  });

/**
 * Returns a proposal for the action that a question requests, or an answer if something is missing. Returns undefined
 * if the question requests no action.
 */
export function propose(context: ServiceContext, question: string, place: QuestionContext) {
  for (const action of actions) {
    const request = findRequest(question, action.pattern);
    if (!request) continue;
    const about = question.slice(request.index + request[0].length).trim();
    const chosen = action.prepare(context, about, place);
    if (chosen) return typeof chosen === 'string' ? chosen : proposalOf(action, chosen);
  }
  return undefined;
}

const todoAction = actions.find(({ tool }) => tool === 'create_user_todo')!;

export const proposeTodo = (content: JsonObject) => proposalOf(todoAction, { content });

/*
 * Turns a question into a pending proposal for a tool. `propose` goes through `requests` in order,
 * and `prepare` of a matching entry decides what comes of it: a string goes back as the answer,
 * while an object becomes the arguments that `proposalOf` puts into a new proposal. The proposal
 * is only built here; storing and running it is left to others.
 */
import { randomUUID } from 'node:crypto';
import type { JsonObject } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ProfileChatToolProposalSchema,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { ServiceContext } from '../controller.ts';
import type { QuestionContext } from './questionContext.ts';
import { requests } from './requests.ts';
import { type ToolName, toolNamed } from './tools.ts';

function proposalOf(tool: ToolName, chosen: JsonObject) {
  const { server = 'vorlane', summary, required, destructive } = toolNamed(tool);
  return create(ProfileChatToolProposalSchema, {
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
}

/**
 * Returns a proposal for the action that a question requests, or an answer if something is missing. Returns undefined
 * if the question requests no action.
 */
export function propose(context: ServiceContext, question: string, asker: QuestionContext) {
  for (const { tool, pattern, prepare } of requests) {
    const request = pattern.exec(question);
    if (!request) continue;
    // Text before the match is dropped as well: "Sum it up and send it to the group: hello" leaves
    // "hello".
    const subject = question.slice(request.index + request[0].length).trim();
    const chosen = prepare(context, subject, asker);
    // When `prepare` returns undefined, the loop goes on, so a reminder without an hour can still
    // become a to-do through a later entry.
    if (chosen) return typeof chosen === 'string' ? chosen : proposalOf(tool, chosen);
  }
  return undefined;
}

export const proposeTodo = (content: JsonObject) => proposalOf('create_user_todo', { content });

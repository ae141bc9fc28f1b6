import { randomUUID } from 'node:crypto';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  ProfileChatToolProposalSchema,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { Ground } from '../ground/calls.ts';
import { actions } from './actions.ts';
import type { Place } from './place.ts';

/** What the question asks to change, as a proposal. */
export function propose(ground: Ground, question: string, place: Place) {
  for (const action of actions) {
    const asked = action.asked.exec(question);
    if (!asked) continue;
    const about = question.slice(asked.index + asked[0].length).trim();
    const chosen = action.prepare(ground, about, place);
    if (!chosen) continue;
    return create(ProfileChatToolProposalSchema, {
      proposalId: randomUUID(),
      server: action.server ?? 'vorlane',
      tool: action.tool,
      summary: action.summary,
      arguments: chosen,
      inputSchema: { type: 'object', required: action.required },
      destructive: action.destructive,
      status: ProfileChatToolProposalStatus.PENDING,
      createdAt: timestampNow(),
    });
  }
  return undefined;
}

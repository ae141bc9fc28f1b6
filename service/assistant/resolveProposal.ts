import type { JsonObject } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  ProfileChatToolProposalDecision,
  type ResolveProfileChatToolProposalRequest,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  type ProfileChatToolProposal,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { Call, Ground } from '../ground/calls.ts';
import { Refusal } from '../ground/refusal.ts';
import { Routes } from '../ground/routes.ts';
import { moments } from '../moments/moments.ts';
import { schedules } from '../personal/schedules.ts';
import { todos } from '../personal/todos.ts';
import { actions } from './actions.ts';
import type { Place } from './place.ts';
import { spoken, toolCall, type TurnEvent } from './planAnswer.ts';
import { putProposal } from './proposals.ts';
import { routines } from './routines.ts';

function createWorker(ground: Ground) {
  const families = [todos, schedules, moments, routines].map((family) => family(ground));
  const calls = new Routes<Call>(
    families.flatMap((family) =>
      family.calls.map((call) => [`${call[0]} ${call[1]}`, call] as const),
    ),
  );
  return async (tool: string, chosen: JsonObject, place: Place) => {
    const action = actions.find((each) => each.tool === tool);
    if (action?.run) return action.run(ground, chosen, place);
    const [address, body] = action!.call!(chosen);
    const [method = '', path = ''] = address.split(' ');
    const { pathname, searchParams: query } = new URL(path, 'http://service');
    const route = calls.find(`${method} ${pathname}`);
    if (!route) throw new Refusal(400, 'INVALID_ARGUMENT', 'The action names nothing to change');
    const [, , , answer] = route.entry;
    const { uid } = place;
    const who = { uid, visitor: () => String(uid) };
    const { params } = route;
    await answer({ method, path: pathname, headers: {}, query, body, params, ...who });
  };
}

/** Takes the user's word on a proposal, and tells what became of it. */
export function createResolver(ground: Ground) {
  const carryOut = createWorker(ground);

  return async (
    proposal: ProfileChatToolProposal,
    request: ResolveProfileChatToolProposalRequest,
    place: Place,
  ): Promise<TurnEvent[]> => {
    const settle = (status: ProfileChatToolProposalStatus) =>
      putProposal(ground.state, place.uid, request.sessionId, {
        ...proposal,
        status,
        resolvedAt: timestampNow(),
      });
    if (request.decision !== ProfileChatToolProposalDecision.APPROVE) {
      settle(ProfileChatToolProposalStatus.DISCARDED);
      return [{ case: 'completed', value: {} }];
    }
    const { server, tool } = proposal;
    try {
      await carryOut(tool, request.arguments ?? proposal.arguments ?? {}, place);
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      settle(ProfileChatToolProposalStatus.FAILED);
      const answer = `That did not work: ${failure.message}.`;
      const calls = toolCall(tool, server, failure.message);
      return [...calls, ...spoken(answer), { case: 'completed', value: { answer } }];
    }
    settle(ProfileChatToolProposalStatus.EXECUTED);
    const calls = toolCall(tool, server);
    return [...calls, ...spoken('Done.'), { case: 'completed', value: { answer: 'Done.' } }];
  };
}

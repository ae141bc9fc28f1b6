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
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { Route } from '../core/routeTypes.ts';
import type { ServiceContext } from '../controller.ts';
import { HttpError } from '../core/httpError.ts';
import { RouteMatcher } from '../core/routeMatcher.ts';
import { schedules } from '../personal/schedules.ts';
import { todos } from '../personal/todos.ts';
import { actions } from './actions.ts';
import type { QuestionContext } from './questionContext.ts';
import { spoken, toolCall, type TurnEvent } from './planAnswer.ts';
import { putProposal } from './proposals.ts';
import { routines } from './routines.ts';
import { assistantTexts, toldFailure } from './texts/assistantTexts.ts';

function createWorker(context: ServiceContext) {
  const controllers = [todos, schedules, routines].map((controller) => controller(context));
  const calls = new RouteMatcher<Route>(
    controllers.flatMap((controller) =>
      controller.calls.map((call) => [`${call[0]} ${call[1]}`, call] as const),
    ),
  );
  return async (tool: string, chosen: JsonObject, place: QuestionContext) => {
    const action = actions.find((each) => each.tool === tool);
    if (action?.run) return action.run(context, chosen, place);
    const [address, body] = action!.call!(chosen);
    const [method = '', path = ''] = address.split(' ');
    const { pathname, searchParams: query } = new URL(path, 'http://service');
    const route = calls.find(`${method} ${pathname}`);
    if (!route) throw new HttpError(400, 'INVALID_ARGUMENT', 'The action names nothing to change');
    const [, , , answer] = route.entry;
    const { uid } = place;
    const who = { uid, visitor: () => String(uid) };
    const { params } = route;
    await answer({ method, path: pathname, headers: {}, query, body, params, ...who });
  };
}

const settled = (
  proposal: ProfileChatToolProposal,
  status: ProfileChatToolProposalStatus,
): ProfileChatToolProposal => ({ ...proposal, status, resolvedAt: timestampNow() });

function tellFailure(
  { tool, server }: ProfileChatToolProposal,
  failure: HttpError,
  language: LanguageCode,
): TurnEvent[] {
  const answer = toldFailure(language, failure);
  return [
    ...toolCall(tool, server, failure.message),
    ...spoken(answer),
    { case: 'completed', value: { answer } },
  ];
}

/** What is told of a proposal if the service ends while it is carried out: how far that came, nobody knows. */
export const cutOff = (proposal: ProfileChatToolProposal, language: LanguageCode): TurnEvent[] => [
  { case: 'proposal', value: settled(proposal, ProfileChatToolProposalStatus.FAILED) },
  ...tellFailure(
    proposal,
    new HttpError(503, 'SERVICE_STOPPED', 'The service has stopped meanwhile'),
    language,
  ),
];

/** Takes the user's word on a proposal, and tells what became of it. */
export function createResolver(context: ServiceContext) {
  const carryOut = createWorker(context);

  return async (
    proposal: ProfileChatToolProposal,
    request: ResolveProfileChatToolProposalRequest,
    place: QuestionContext,
  ): Promise<TurnEvent[]> => {
    const settle = (status: ProfileChatToolProposalStatus) =>
      putProposal(context.state, place.uid, request.sessionId, settled(proposal, status));
    if (request.decision !== ProfileChatToolProposalDecision.APPROVE) {
      settle(ProfileChatToolProposalStatus.DISCARDED);
      actions
        .find(({ tool }) => tool === proposal.tool)
        ?.discard?.(context, proposal.arguments ?? {}, place);
      return [{ case: 'completed', value: {} }];
    }
    const { server, tool } = proposal;
    // Nobody can approve it a second time meanwhile.
    settle(ProfileChatToolProposalStatus.EXECUTING);
    try {
      await carryOut(tool, request.arguments ?? proposal.arguments ?? {}, place);
    } catch (failure) {
      settle(ProfileChatToolProposalStatus.FAILED);
      if (!(failure instanceof HttpError)) throw failure;
      return tellFailure(proposal, failure, place.language);
    }
    settle(ProfileChatToolProposalStatus.EXECUTED);
    const calls = toolCall(tool, server);
    const answer = assistantTexts[place.language].done;
    return [...calls, ...spoken(answer), { case: 'completed', value: { answer } }];
  };
}

import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  ProfileChatMessageRole as Role,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  ResolveProfileChatToolProposalRequestSchema,
  type ResolveProfileChatToolProposalRequest,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  ProfileChatCompletionSchema,
  ProfileChatEventSchema,
  ProfileChatRequestSchema,
  type ProfileChatRequest,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { ProfileChatToolProposalStatus } from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { Controller } from '../controller.ts';
import { clientTexts } from '../core/clientTexts.ts';
import { EventLog } from '../core/eventLog.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { read } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { shortened } from '../core/shortened.ts';
import { noteTimeZone, timeZoneOf } from '../core/timeZones.ts';
import { Actions } from '../growth/actions.ts';
import { type Answer, planAnswer } from './planAnswer.ts';
import { addProposals, failUnfinishedProposals, proposalsOf } from './proposals.ts';
import { resolveProposal } from './resolveProposal.ts';
import { splitQuestion } from './splitQuestion.ts';
import { storedQuestion } from './storedQuestion.ts';
import {
  addMessage,
  deleteDocuments,
  openThread,
  shortenAnswer,
  threadNotFound,
  threadsOf,
} from './threads.ts';

/** Texts that the "Continue" button sends, in all languages of the client. */
const continueTexts = clientTexts('ui2.threadView.turn.continue').map((text) => text.toLowerCase());

const asksToContinue = (content: ProfileChatRequest['content']) =>
  continueTexts.includes(splitQuestion({ content }).words.trim().toLowerCase());

/** A request to the assistant, and the events of its response. */
class Turn extends EventLog<object> {
  readonly answerId;
  readonly stopping = new AbortController();
  /** Settles when the thread can take the next question. */
  done?: Promise<void>;

  constructor(
    readonly uid: number,
    readonly sessionId: string,
    key: string,
    afterSequence: number,
  ) {
    super();
    this.answerId = `answer-${key}`;
    // Continue the client's numbering: the client ignores events with numbers that it has already received.
    this.last = afterSequence;
  }

  sendEvent(event: MessageInitShape<typeof ProfileChatEventSchema>['event']) {
    const { sessionId, last } = this;
    const message = create(ProfileChatEventSchema, { sessionId, sequence: last + 1, event });
    this.add(toJson(ProfileChatEventSchema, message));
  }
}

/** The thread of a turn, and the function that creates the answer. */
interface TurnPlan {
  sessionId: string;
  plan: () => Promise<Answer>;
}

const msBetweenWords = 30;

/**
 * Splits an answer into words. A quote stays in one piece, because `forgetCited` finds only whole quotes in a stopped
 * answer.
 */
const piecesOf = (answer: string) => answer.split(/(“.*”)|(?<= )/).filter(Boolean);

/** Handles questions to the assistant, and the user's decisions on its proposals. */
export const turns: Controller = (context) => {
  const { state } = context;
  /** The thread of each request, by user and idempotency key. Tells whether a client repeats a request. */
  const threadsByRequest = state.table<{ uid: number; sessionId: string }>('chat_turn');
  /** Turns that have not ended, by user and idempotency key. */
  const running = new Map<string, Turn>();
  /** The unsent rest of each stopped answer, by user and message id. */
  const unsentAnswers = new Map<string, Answer>();
  const actions = new Actions(context);
  failUnfinishedProposals(state);

  const answerOf = ({ uid, sessionId, answerId }: Turn) =>
    threadsOf(state)
      .find(uid, sessionId)
      ?.messages.find(({ messageId }) => messageId === answerId);

  /** Sends the last event of the turn, with the answer as it is stored now. */
  function complete(turn: Turn) {
    const { uid, sessionId } = turn;
    if (!threadsOf(state).find(uid, sessionId)) throw threadNotFound();
    const { content, references, toolCalls, artifacts } = answerOf(turn) ?? {};
    const proposals = proposalsOf(state, uid, sessionId);
    const value = { answer: content, references, toolCalls, artifacts, proposals };
    turn.sendEvent({ case: 'completed', value });
  }

  /** Stores the answer in its thread, then sends it word by word until the user stops it. */
  async function send(turn: Turn, answer: Answer) {
    const { uid, sessionId, answerId: messageId, stopping } = turn;
    const { answer: content, ...about } = create(ProfileChatCompletionSchema, answer);
    const { references, toolCalls, artifacts, proposals } = about;
    if (!threadsOf(state).find(uid, sessionId)) {
      deleteDocuments(state, uid, artifacts);
      throw threadNotFound();
    }
    const status = ProfileChatMessageStatus.COMPLETED;
    const message = { messageId, role: Role.ASSISTANT, status, content };
    state.transact(() => {
      addProposals(state, uid, sessionId, proposals);
      if (content || toolCalls.length > 0)
        addMessage(state, uid, sessionId, { ...message, references, toolCalls, artifacts });
    });

    for (const value of toolCalls) turn.sendEvent({ case: 'toolCall', value });
    for (const value of proposals) turn.sendEvent({ case: 'proposal', value });
    for (const value of artifacts) turn.sendEvent({ case: 'artifact', value });
    const stopped = once(stopping.signal, 'abort');
    let length = 0;
    for (const text of piecesOf(content)) {
      if (stopping.signal.aborted) break;
      turn.sendEvent({ case: 'delta', value: { text } });
      length += text.length;
      await wait(msBetweenWords);
      await Promise.race([context.processingHeld, stopped]);
    }
    if (length < content.length) {
      unsentAnswers.set(`${uid} ${messageId}`, { answer: content.slice(length), references });
      shortenAnswer(state, uid, sessionId, messageId, length);
    }
  }

  function fail(turn: Turn, failure: unknown) {
    if (!(failure instanceof HttpError)) console.error(failure);
    const refusal =
      failure instanceof HttpError
        ? failure
        : new HttpError(500, 'INTERNAL_ERROR', String(failure));
    const error = fromJson(ErrorDetailSchema, refusal.body(''));
    turn.sendEvent({ case: 'failed', value: { error } });
  }

  /**
   * Stores and sends the answer. If the client repeats its request and the answer is already stored, sends the whole
   * answer in one event.
   */
  async function sendOnce(turn: Turn, plan: () => Promise<Answer>) {
    if (!answerOf(turn)) await send(turn, await plan());
    complete(turn);
  }

  /**
   * Responds with the events of a turn. If the client repeats a request whose turn is still running, the response
   * continues with this turn. Otherwise, `begin` stores what the user wants, and returns how to answer.
   */
  function respond(
    uid: number,
    request: ProfileChatRequest | ResolveProfileChatToolProposalRequest,
    begin: (key: string, threadOfRepeated?: string) => TurnPlan,
  ) {
    const { idempotency, afterSequence, timeZone } = request;
    const key = idempotency?.key || randomUUID();
    const id = `${uid} ${key}`;
    const current = running.get(id);
    if (current) return current.follow(afterSequence);
    const { sessionId, plan } = state.transact(() => {
      noteTimeZone(state, uid, timeZone);
      const begun = begin(key, threadsByRequest.get(id)?.sessionId);
      threadsByRequest.put(id, { uid, sessionId: begun.sessionId });
      return begun;
    });
    const turn = new Turn(uid, sessionId, key, afterSequence);
    running.set(id, turn);
    turn.done = sendOnce(turn, plan)
      .catch((failure) => fail(turn, failure))
      .finally(() => {
        turn.end();
        running.delete(id);
      });
    return turn.follow(afterSequence);
  }

  /** Returns the answer to a question. "Continue" gets the rest of the answer that the user has stopped. */
  async function answerTo(call: ApiRequest, request: ProfileChatRequest): Promise<Answer> {
    if (!asksToContinue(request.content)) return planAnswer(context, call, request);
    const { messages } = threadsOf(state).get(call.uid, request.sessionId);
    const stopped = messages.findLast(({ role }) => role === Role.ASSISTANT);
    const rest = unsentAnswers.get(`${call.uid} ${stopped?.messageId}`);
    // If a recording quoted in the answer was deleted, don't send the rest of the answer, which may quote the
    // recording, too.
    if (rest && stopped!.references.every(({ content }) => content)) return rest;
    const question = messages.findLast(
      ({ role, inputContent }) => role === Role.USER && !asksToContinue(inputContent),
    );
    const content = question?.inputContent ?? request.content;
    return planAnswer(context, call, { ...request, content });
  }

  function ask(call: ApiRequest) {
    const request = read(ProfileChatRequestSchema, call);
    const { uid } = call;
    return respond(uid, request, (key, threadOfRepeated) => {
      const { sessionId, projectId } = openThread(state, uid, {
        sessionId: threadOfRepeated ?? request.sessionId,
        projectId: request.projectId,
        title: shortened(splitQuestion(request).words, 40),
      });
      addMessage(state, uid, sessionId, {
        messageId: key,
        role: Role.USER,
        content: storedQuestion(context, uid, request),
        inputContent: request.content,
      });
      actions.note(uid, 'question', key);
      return { sessionId, plan: () => answerTo(call, { ...request, sessionId, projectId }) };
    });
  }

  function resolve(call: ApiRequest) {
    const request = read(ResolveProfileChatToolProposalRequestSchema, call);
    const { uid, params } = call;
    const { sessionId } = request;
    return respond(uid, request, (_key, threadOfRepeated) => {
      const { projectId } = openThread(state, uid, { sessionId, title: '' });
      // The client repeats this request because it has lost the response. Don't run the action again.
      if (threadOfRepeated) return { sessionId, plan: async () => ({}) };
      const proposal = proposalsOf(state, uid, sessionId).find(
        ({ proposalId }) => proposalId === params.id,
      );
      if (proposal?.status !== ProfileChatToolProposalStatus.PENDING) {
        throw new HttpError(
          409,
          'PROFILE_CHAT_PROPOSAL_SETTLED',
          'The proposal was already approved or discarded',
        );
      }
      const language = languageFor(call.headers['accept-language']);
      const timeZone = timeZoneOf(state, uid);
      const asker = { uid, sessionId, projectId, timeZone, language };
      return {
        sessionId,
        plan: () => resolveProposal(context, proposal, request, asker),
      };
    });
  }

  /** Stops an answer. Responds once the thread can take the next question. */
  async function stop({ uid, body }: ApiRequest) {
    const id = `${uid} ${String(body.idempotency_key)}`;
    const turn = running.get(id);
    turn?.stopping.abort();
    await turn?.done;
    return { body: { session_id: threadsByRequest.get(id)?.sessionId } };
  }

  return {
    calls: [['POST', '/profile/chat:stop', 'user', stop]],
    eventStreams: [
      ['POST', '/profile/chat:stream', 'user', ask],
      ['POST', '/profile/chat/proposals/{id}:resolve', 'user', resolve],
    ],
  };
};

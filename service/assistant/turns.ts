import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { JsonValue, MessageInitShape } from '@bufbuild/protobuf';
import { ErrorDetailSchema } from '#schema/common/v1/error_pb.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import {
  ProfileChatMessageRole,
  type ProfileChatMessageSchema,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  ResolveProfileChatToolProposalRequestSchema,
  type ResolveProfileChatToolProposalRequest,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  ProfileChatEventSchema,
  ProfileChatRequestSchema,
  type ProfileChatCompletion,
  type ProfileChatRequest,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import {
  type ProfileChatToolCall,
  ProfileChatToolProposalStatus,
} from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { EventLog } from '../core/eventLog.ts';
import { read } from '../core/messages.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { askedIn } from './askedIn.ts';
import { clientTexts } from './clientTexts.ts';
import { keptQuestion } from './keptQuestion.ts';
import { Actions } from '../growth/actions.ts';
import { shortened } from '../summary/shortened.ts';
import { planAnswer, type TurnEvent } from './planAnswer.ts';
import { proposalsOf, putProposal } from './proposals.ts';
import { type Plan, plansOf, silence, toEvent, writtenIn } from './plans.ts';
import { createResolver, cutOff } from './resolveProposal.ts';
import { addMessage, deleteDocuments, openThread, threadNotFound, threadsOf } from './threads.ts';

/** What the button says by which the client asks for the rest of an answer, in each of its languages. */
const restAsked = clientTexts<{ threadView: { turn: { continue: string } } }>('ui2').map((texts) =>
  texts.threadView.turn.continue.toLowerCase(),
);

/** One question and its answer, as far as it has been told. */
class Turn extends EventLog<object> {
  stopped = false;
  readonly #bell = new EventEmitter();
  /** Settles when the user stops it. */
  readonly stopping = once(this.#bell, 'stop');
  /** Settles when the answer is filed. */
  done?: Promise<void>;

  constructor(readonly sessionId: string) {
    super();
  }

  stop() {
    this.stopped = true;
    this.#bell.emit('stop');
  }

  tell(event: TurnEvent) {
    const sequence = this.last + 1;
    const message = create(ProfileChatEventSchema, { sessionId: this.sessionId, sequence, event });
    this.add(toJson(ProfileChatEventSchema, message));
  }
}

const msBetweenEvents = 30;

/** Whoever lost the connection asks again within minutes. Later, the answer is read from the disk. */
const keptMs = 10 * 60_000;

/** The id of an answer is that of its turn after this. */
const answerMark = 'answer-';

/** Questions to the assistant, its answers, and the user's word on what it proposes. */
export const turns: Controller = (context) => {
  const { state } = context;
  const plans = plansOf(state);
  const isDeleted = ({ uid, sessionId }: Plan) => !threadsOf(state).find(uid, sessionId);
  /** By user and idempotency key, as the plans. */
  const known = new Map<string, Turn>();
  const settle = createResolver(context);
  const actions = new Actions(context);

  /** Tells what was planned, and files the answer with its thread. Who stops it gets what was said until then. */
  async function tellAll(id: string, turn: Turn, plan: Plan, pause: number) {
    const { uid, sessionId, events } = plan;
    const planned = events.map(toEvent);
    const calls = new Map<string, ProfileChatToolCall>();
    let answer = '';
    for (const event of planned.slice(0, -1)) {
      if (turn.stopped || isDeleted(plan)) break;
      if (event.case === 'delta') answer += event.value.text;
      if (event.case === 'toolCall') calls.set(event.value.callId, event.value);
      if (event.case === 'proposal') putProposal(state, uid, sessionId, event.value);
      turn.tell(event);
      if (pause > 0) await wait(pause);
      if (event.case === 'delta') await Promise.race([context.processingHeld, turn.stopping]);
    }
    if (isDeleted(plan)) {
      silence(state, id, plan);
      // What was approved meanwhile is settled after its thread has gone.
      proposalsOf(state).delete(uid, sessionId);
      deleteDocuments(state, uid, writtenIn(plan));
      throw threadNotFound();
    }
    const whole = planned.at(-1)!.value as ProfileChatCompletion;
    const toolCalls = [...calls.values()];
    const said = turn.stopped
      ? { answer, toolCalls, references: [], artifacts: [] }
      : { ...whole, toolCalls };
    const message: MessageInitShape<typeof ProfileChatMessageSchema> = {
      messageId: answerMark + id.split(' ')[1],
      role: ProfileChatMessageRole.ASSISTANT,
      status: turn.stopped ? ProfileChatMessageStatus.STOPPED : ProfileChatMessageStatus.COMPLETED,
      content: said.answer,
      references: said.references,
      artifacts: said.artifacts,
      toolCalls,
    };
    if (said.answer || toolCalls.length > 0 || turn.stopped)
      addMessage(state, uid, sessionId, message);
    const untold = turn.stopped ? events.slice(turn.events.length) : plan.untold;
    turn.tell({ case: 'completed', value: said });
    plans.put(id, { uid, sessionId, events: turn.events as JsonValue[], ended: true, untold });
  }

  /** The rest of the answer that the user stopped last, if that is what they ask for. */
  function restOfAnswer(uid: number, sessionId: string, question: string): TurnEvent[] | undefined {
    const last = threadsOf(state).get(uid, sessionId).messages.at(-1);
    if (
      last?.status !== ProfileChatMessageStatus.STOPPED ||
      !restAsked.includes(question.trim().toLowerCase())
    )
      return undefined;
    const rest = plans.get(`${uid} ${last.messageId.slice(answerMark.length)}`)?.untold;
    const events = rest?.map(toEvent) ?? [];
    const words = events.map((event) => (event.case === 'delta' ? event.value.text : ''));
    const whole = events.pop()?.value as ProfileChatCompletion | undefined;
    return whole && [...events, { case: 'completed', value: { ...whole, answer: words.join('') } }];
  }

  async function tellFailure(turn: Turn, failure: unknown) {
    if (!(failure instanceof HttpError)) console.error(failure);
    const refusal =
      failure instanceof HttpError
        ? failure
        : new HttpError(500, 'INTERNAL_ERROR', String(failure));
    const error = fromJson(ErrorDetailSchema, refusal.body(''));
    turn.tell({ case: 'failed', value: { error } });
  }

  function begin(id: string, sessionId: string, work: (turn: Turn) => Promise<void>) {
    const turn = new Turn(sessionId);
    known.set(id, turn);
    turn.done = work(turn)
      .catch((failure) => tellFailure(turn, failure))
      .finally(() => {
        turn.end();
        setTimeout(() => known.delete(id), keptMs).unref();
      });
    return turn;
  }

  /** Tells at once what was planned before. Where it had ended, nothing happens again. */
  const recall = (id: string, plan: Plan) =>
    begin(id, plan.sessionId, async (turn) => {
      if (plan.ended) for (const event of plan.events) turn.tell(toEvent(event));
      else await tellAll(id, turn, plan, 0);
    });

  for (const [id, plan] of plans.with('ended', null)) recall(id, plan);

  /** The turn of this key as far as the caller has not heard it, or a new one. */
  function follow(
    uid: number,
    { idempotency, afterSequence }: ProfileChatRequest | ResolveProfileChatToolProposalRequest,
    start: (key: string) => {
      sessionId: string;
      plan: () => Promise<TurnEvent[]>;
      /** What is told instead if the service ends before there is a plan. */
      cutOff?: TurnEvent[];
    },
  ) {
    const key = idempotency?.key || randomUUID();
    const id = `${uid} ${key}`;
    const earlier = plans.get(id);
    if (earlier && isDeleted(earlier)) throw threadNotFound();
    const turn = known.get(id) ?? (earlier && recall(id, earlier));
    if (turn) return turn.follow(afterSequence);
    if (afterSequence > 0) {
      throw new HttpError(404, 'PROFILE_CHAT_TURN_NOT_FOUND', 'The turn is no longer known');
    }
    const { sessionId, plan, cutOff: otherwise } = start(key);
    const write = (events: TurnEvent[]) =>
      plans.put(id, {
        uid,
        sessionId,
        events: events.map((event) =>
          toJson(ProfileChatEventSchema, create(ProfileChatEventSchema, { event })),
        ),
      });
    if (otherwise) write(otherwise);
    return begin(id, sessionId, async (begun) =>
      tellAll(id, begun, write(await plan()), msBetweenEvents),
    ).follow();
  }

  function ask(call: ApiRequest) {
    const request = read(ProfileChatRequestSchema, call);
    const { uid } = call;
    return follow(uid, request, (key) => {
      const { words: question } = askedIn(request);
      const { sessionId, projectId } = openThread(state, uid, {
        sessionId: request.sessionId,
        projectId: request.projectId,
        title: shortened(question, 40),
      });
      const rest = restOfAnswer(uid, sessionId, question);
      const role = ProfileChatMessageRole.USER;
      const { content: inputContent } = request;
      const content = keptQuestion(context, uid, request);
      addMessage(state, uid, sessionId, { messageId: key, role, content, inputContent });
      actions.note(uid, 'question', key);
      return {
        sessionId,
        plan: async () => rest ?? planAnswer(context, call, { ...request, sessionId, projectId }),
      };
    });
  }

  function resolve(call: ApiRequest) {
    const request = read(ResolveProfileChatToolProposalRequestSchema, call);
    const { uid, params } = call;
    const { sessionId } = request;
    return follow(uid, request, () => {
      const { projectId } = openThread(state, uid, { sessionId, title: '' });
      const proposal = proposalsOf(state)
        .find(uid, sessionId)
        ?.proposals.find(({ proposalId }) => proposalId === params.id);
      if (proposal?.status !== ProfileChatToolProposalStatus.PENDING) {
        throw new HttpError(
          409,
          'PROFILE_CHAT_PROPOSAL_SETTLED',
          'The proposal is settled already',
        );
      }
      const language = languageFor(call.headers['accept-language']);
      const timeZone = request.timeZone || 'UTC';
      const place = { uid, sessionId, projectId, timeZone, language };
      return {
        sessionId,
        plan: () => settle(proposal, request, place),
        cutOff: cutOff(proposal, language),
      };
    });
  }

  /** Answers when the thread can take the next question. */
  async function stop({ uid, body }: ApiRequest) {
    const turn = known.get(`${uid} ${String(body.idempotency_key)}`);
    turn?.stop();
    await turn?.done;
    return { body: { session_id: turn?.sessionId } };
  }

  return {
    calls: [['POST', '/profile/chat:stop', 'user', stop]],
    eventStreams: [
      ['POST', '/profile/chat:stream', 'user', ask],
      ['POST', '/profile/chat/proposals/{id}:resolve', 'user', resolve],
    ],
  };
};

import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create, toJson } from '#schema/runtime.ts';
import {
  GetProfileChatSessionMessagesResponseSchema,
  type GetProfileChatSessionMessagesResponse,
  ProfileChatMessageRole,
  ProfileChatMessageSchema,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  ProfileChatEventSchema,
  ProfileChatRequestSchema,
  type ProfileChatRequest,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { EventLog } from '../ground/eventLog.ts';
import { read } from '../ground/messages.ts';
import { Refusal } from '../ground/refusal.ts';
import { findAnswer } from './findAnswer.ts';
import { threadsOf } from './threads.ts';

/** One question and its answer, as far as it has been said. */
class Turn extends EventLog<object> {
  stopped = false;

  constructor(readonly sessionId: string) {
    super();
  }

  tell(event: MessageInitShape<typeof ProfileChatEventSchema>['event']) {
    const sequence = this.events.length + 1;
    const message = create(ProfileChatEventSchema, { sessionId: this.sessionId, sequence, event });
    this.add(toJson(ProfileChatEventSchema, message));
  }
}

const textOf = ({ content }: ProfileChatRequest) =>
  content.flatMap(({ part }) => (part.case === 'inputText' ? [part.value] : [])).join('\n');

/** Questions to the assistant, and its answers. */
export const turns: Family = (store) => {
  const { state, shelves } = store;
  const shelf = threadsOf(state);
  /** By user and idempotency key. A restart ends all turns. */
  const known = new Map<string, Turn>();

  /** The thread to go on with, or a new one. */
  function openThread(uid: number, request: ProfileChatRequest) {
    if (request.sessionId) return shelf.get(uid, request.sessionId);
    const session = {
      sessionId: randomUUID(),
      projectId: request.projectId,
      title: textOf(request).slice(0, 40),
      createdAt: timestampNow(),
    };
    return create(GetProfileChatSessionMessagesResponseSchema, { session });
  }

  function addMessage(
    uid: number,
    thread: GetProfileChatSessionMessagesResponse,
    message: MessageInitShape<typeof ProfileChatMessageSchema>,
  ) {
    const now = timestampNow();
    const about = { messageId: randomUUID(), createdAt: now };
    const messages = [
      ...thread.messages,
      create(ProfileChatMessageSchema, { ...message, ...about }),
    ];
    const session = { ...thread.session!, messageCount: messages.length, updatedAt: now };
    shelf.put(uid, session.sessionId, { ...thread, session, messages });
  }

  async function answer(uid: number, turn: Turn, question: string) {
    const found = findAnswer(shelves, uid, question);
    let said = '';
    for (const word of found.answer.split(/(?<= )/)) {
      if (turn.stopped) break;
      said += word;
      turn.tell({ case: 'delta', value: { text: word } });
      await wait(30);
      await store.processingHeld;
    }
    const thread = shelf.find(uid, turn.sessionId);
    const status = turn.stopped
      ? ProfileChatMessageStatus.STOPPED
      : ProfileChatMessageStatus.COMPLETED;
    const references = turn.stopped ? [] : found.references;
    const role = ProfileChatMessageRole.ASSISTANT;
    if (thread) addMessage(uid, thread, { role, content: said, references, status });
    if (!turn.stopped) turn.tell({ case: 'completed', value: found });
  }

  function begin(uid: number, request: ProfileChatRequest) {
    const thread = openThread(uid, request);
    const question = textOf(request);
    const role = ProfileChatMessageRole.USER;
    addMessage(uid, thread, { role, content: question, inputContent: request.content });
    const turn = new Turn(thread.session!.sessionId);
    answer(uid, turn, question)
      .catch((failure) => {
        console.error(failure);
        const error = { code: 'INTERNAL_ERROR', message: String(failure) };
        turn.tell({ case: 'failed', value: { error } });
      })
      .finally(() => turn.end());
    return turn;
  }

  function ask(asked: Asked) {
    const request = read(ProfileChatRequestSchema, asked);
    const key = `${asked.uid} ${request.idempotency?.key ?? randomUUID()}`;
    const earlier = known.get(key);
    if (!earlier && request.afterSequence > 0) {
      throw new Refusal(404, 'PROFILE_CHAT_TURN_NOT_FOUND', 'The turn is no longer known');
    }
    const turn = earlier ?? begin(asked.uid, request);
    known.set(key, turn);
    return turn.follow(request.afterSequence);
  }

  function stop({ uid, body }: Asked) {
    const turn = known.get(`${uid} ${String(body.idempotency_key)}`);
    if (turn) turn.stopped = true;
    return { body: { session_id: turn?.sessionId } };
  }

  return {
    calls: [['POST', '/profile/chat:stop', 'user', stop]],
    eventStreams: [['POST', '/profile/chat:stream', 'user', ask]],
  };
};

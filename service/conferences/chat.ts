import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create, toJson } from '#schema/runtime.ts';
import {
  type ConferenceChatRequest,
  ConferenceChatRequestSchema,
  ConferenceChatResponseSchema,
  GetConferenceChatHistoryRequestSchema,
  GetConferenceChatHistoryResponseSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import { ConferenceSessionStatus } from '#schema/vorlane/conference/v1/session_pb.ts';
import { assistantTexts } from '../assistant/texts/assistantTexts.ts';
import type { Controller } from '../controller.ts';
import { EventLog } from '../core/eventLog.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { publishedSession } from './conferenceViews.ts';
import { Conversations } from './conversations.ts';
import { shownBroadcast } from './organizerAccess.ts';
import { linesOf } from './publicParts.ts';
import { quoteAnswer, quoteOf, quotesDeleted } from './quoteAnswer.ts';

type ChatEvent = MessageInitShape<typeof ConferenceChatResponseSchema>['event'];

const msBetweenWords = 30;
/** Clients allow 3000 visible characters. One emoji can take up to 12 characters of a JavaScript string. */
const longestQuestion = 36_000;
/** How long the events of an answer are kept for clients that reconnect. */
const repeatMs = 60_000;

function expectConversation(conversation: { conversationId: string }, wantedId: string) {
  if (!wantedId || wantedId === conversation.conversationId) return;
  throw new HttpError(404, 'CONFERENCE_CHAT_NOT_FOUND', 'There is no such conversation');
}

/**
 * Answers questions about a session with quotes from its transcript. Each user and each guest has a separate
 * conversation.
 */
export const conferenceChat: Controller = (context) => {
  const conversations = new Conversations(context);
  /** Events of running and recent answers, by conversation and idempotency key. */
  const eventLogs = new Map<string, EventLog<object>>();

  /** Returns the id of the caller's conversation about a session. */
  function conversationId(call: ApiRequest, sessionId: bigint): string {
    const guest = `${call.visitor()} ${sessionId}`;
    if (!call.uid) return guest;
    const account = `${call.uid} ${sessionId}`;
    conversations.move(guest, account);
    return account;
  }

  function history(call: ApiRequest) {
    const { conversationId: wantedId, page: pageRequest } = read(
      GetConferenceChatHistoryRequestSchema,
      call,
    );
    const { session } = publishedSession(context, call);
    const conversation = conversations.find(conversationId(call, session.sessionId));
    expectConversation(conversation, wantedId);
    // The first page holds the newest messages, so the list is reversed before it is cut into pages.
    const { page, pageInfo } = cursorPage(conversation.messages.toReversed(), pageRequest, 100);
    return reply(GetConferenceChatHistoryResponseSchema, {
      conversationId: conversation.conversationId,
      acceptingMessages: session.status !== ConferenceSessionStatus.CANCELLED,
      messages: page.toReversed(),
      pageInfo,
    });
  }

  /** Returns the line that the user has quoted in a question. Throws if the line was deleted. */
  function quotedIn(
    { transcript }: ConferenceChatRequest,
    caller: number,
    open: Parameters<typeof shownBroadcast>[2],
  ) {
    if (!transcript) return undefined;
    const broadcast = shownBroadcast(context, caller, open, transcript.broadcastId);
    const line =
      broadcast &&
      linesOf(context, broadcast).find(({ segmentId }) => segmentId === transcript.segmentId);
    if (!line)
      throw new HttpError(409, 'CONFERENCE_CHAT_TRANSCRIPT_STALE', 'The quoted line was deleted');
    return { ...quoteOf(broadcast, line), eventSequence: transcript.eventSequence };
  }

  function ask(call: ApiRequest): AsyncIterable<object> {
    const request = read(ConferenceChatRequestSchema, call);
    const { uid, session } = publishedSession(context, call);
    const id = conversationId(call, session.sessionId);
    const key = request.idempotency?.key || randomUUID();
    if (request.message.length + key.length > longestQuestion)
      throw new HttpError(400, 'CONFERENCE_CHAT_TOO_LONG', 'The question is too long');
    const begun = eventLogs.get(`${id} ${key}`);
    if (begun) return begun.follow(request.afterSequence);
    const conversation = conversations.find(id);
    expectConversation(conversation, request.conversationId);
    if (session.status === ConferenceSessionStatus.CANCELLED)
      throw new HttpError(409, 'CONFERENCE_CHAT_CLOSED', 'The session accepts no more questions');

    const transcript = quotedIn(request, call.uid, { uid, session });
    const broadcast = chosenBroadcast(context, uid, session.sessionId, transcript?.broadcastId);
    const texts = assistantTexts[languageFor(call.headers['accept-language'])];
    const earlier = conversations.findAnswer(id, key);
    let answer = earlier ?? quoteAnswer(context, request, broadcast, texts);
    // Store the question before the answer is complete, so that users who leave early find it in the history.
    conversations.addQuestion(id, key, { content: request.message, transcript });

    const log = new EventLog<object>();
    // A client that received the beginning of the answer before the service restarted gets the whole answer in one
    // event.
    const isNew = request.afterSequence === 0;
    if (isNew) eventLogs.set(`${id} ${key}`, log);
    const send = (event: ChatEvent) => {
      const sequence = request.afterSequence + log.events.length + 1;
      const fields = { conversationId: conversation.conversationId, sequence, event };
      log.add(toJson(ConferenceChatResponseSchema, create(ConferenceChatResponseSchema, fields)));
    };

    async function streamAnswer() {
      for (const text of isNew ? answer.text!.split(/(?<= )/) : []) {
        send({ case: 'delta', value: { text } });
        await wait(msBetweenWords, undefined, { ref: false });
        await context.processingHeld;
      }
      // If a quoted line was deleted while the answer was being sent, replace the answer by one without quotes.
      if (broadcast && quotesDeleted(context, broadcast)({ sources: answer.sources }))
        answer = quoteAnswer(context, request, undefined, texts);
      if (!earlier) conversations.addAnswer(id, key, answer);
      send({ case: 'completed', value: answer });
      log.end();
      await wait(repeatMs, undefined, { ref: false });
      eventLogs.delete(`${id} ${key}`);
    }
    streamAnswer().catch((failure: unknown) => {
      console.error(failure);
      const error = { code: 'INTERNAL_ERROR', message: String(failure) };
      send({ case: 'failed', value: { error } });
      log.end();
      // Forget this attempt, so that the question can be sent again.
      eventLogs.delete(`${id} ${key}`);
    });
    return log.follow();
  }

  return {
    calls: [['GET', '/conferences/{slug}/sessions/{session}/chat/history', 'anyone', history]],
    eventStreams: [['POST', '/conferences/{slug}/sessions/{session}/chat:stream', 'anyone', ask]],
  };
};

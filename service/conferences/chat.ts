import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type ConferenceChatCompletedSchema,
  type ConferenceChatMessage,
  ConferenceChatMessageRole as Role,
  ConferenceChatMessageSchema,
  type ConferenceChatRequest,
  ConferenceChatRequestSchema,
  ConferenceChatResponseSchema,
  type ConferenceChatSourceSchema,
  type ConferenceChatTranscriptSourceSchema,
  type GetConferenceChatHistoryResponse,
  GetConferenceChatHistoryRequestSchema,
  GetConferenceChatHistoryResponseSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import {
  type ConferenceSession,
  ConferenceSessionStatus,
} from '#schema/vorlane/conference/v1/session_pb.ts';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import { assistantTexts } from '../assistant/texts/assistantTexts.ts';
import type { AssistantTexts } from '../assistant/texts/texts.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { timestampOf } from '../core/days.ts';
import { EventLog } from '../core/eventLog.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import { HttpError } from '../core/httpError.ts';
import { languageFor } from '../core/language.ts';
import type { Store } from '../store.ts';
import { linesOf, broadcastRecordingOf } from './broadcastRecording.ts';
import { chosenBroadcast } from './broadcasts.ts';
import { findLines } from './findLines.ts';
import { shownBroadcast } from './organizerAccess.ts';
import { publishedSession } from './conferenceViews.ts';

type Answer = MessageInitShape<typeof ConferenceChatCompletedSchema>;
type ChatEvent = MessageInitShape<typeof ConferenceChatResponseSchema>['event'];
type TranscriptSource = MessageInitShape<typeof ConferenceChatTranscriptSourceSchema>;

const msBetweenWords = 30;
/** Clients allow 3000 visible characters. One emoji can take up to 12 characters of a JavaScript string. */
const longestQuestion = 36_000;
/** How long the events of an answer are kept for clients that reconnect. */
const repeatMs = 60_000;

const clock = (startMs: bigint) => {
  const seconds = Math.floor(Number(startMs) / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
};

const sourceIn = (
  { broadcastId }: ConferenceBroadcast,
  { segmentId, startMs, durationMs, speaker, text }: TranscriptSegment,
): TranscriptSource => ({
  broadcastId,
  segmentId,
  startMs,
  durationMs,
  speaker: speaker?.displayName,
  excerpt: text,
});

const messageOf = (said: MessageInitShape<typeof ConferenceChatMessageSchema>) =>
  create(ConferenceChatMessageSchema, { ...said, createdAt: timestampNow() });

/** The key consists of the id of the user or guest and the id of the session. */
const conversationsIn = ({ state }: Pick<Store, 'state'>) =>
  state.table<GetConferenceChatHistoryResponse>('conference_chat', {
    toJson: (history) => toJson(GetConferenceChatHistoryResponseSchema, history),
    fromJson: (json) => fromJson(GetConferenceChatHistoryResponseSchema, json, { lenient: true }),
  });

/** Deletes all conversations about a session, because they quote what was said in it. */
export const forgetConversations = (store: Store, { sessionId }: ConferenceSession) =>
  conversationsIn(store).erase((_, id) => id.endsWith(` ${sessionId}`));

type BroadcastRef = Pick<ConferenceBroadcast, 'broadcastId'>;

/** Returns a function that checks whether a message quotes lines that were deleted from the broadcast. */
function quotesDeleted(store: Store, { broadcastId }: BroadcastRef) {
  const said = new Set(linesOf(store, { broadcastId }).map(({ segmentId }) => segmentId));
  return ({ transcript, sources = [] }: MessageInitShape<typeof ConferenceChatMessageSchema>) =>
    [transcript, ...sources.map(({ source }) => source?.value)].some(
      (quoted) =>
        quoted &&
        'segmentId' in quoted &&
        quoted.broadcastId === broadcastId &&
        !said.has(quoted.segmentId!),
    );
}

const answerPrefix = 'answer-';
const questionOf = ({ messageId }: ConferenceChatMessage) =>
  messageId.startsWith(answerPrefix) ? messageId.slice(answerPrefix.length) : messageId;

/**
 * Deletes the messages that quote deleted lines of these broadcasts. A question and its answer are always deleted
 * together.
 */
export function forgetQuotesOf(store: Store, broadcasts: BroadcastRef[]) {
  if (broadcasts.length === 0) return;
  const conversations = conversationsIn(store);
  const checks = broadcasts.map((broadcast) => quotesDeleted(store, broadcast));
  for (const [id, conversation] of conversations.entries()) {
    const { messages } = conversation;
    const quoting = messages
      .filter((message) => checks.some((isQuoting) => isQuoting(message)))
      .map(questionOf);
    if (quoting.length === 0) continue;
    const others = messages.filter((message) => !quoting.includes(questionOf(message)));
    conversations.put(id, { ...conversation, messages: others });
  }
}

export const forgetConversationsOf = (store: Pick<Store, 'state'>, uid: number) =>
  conversationsIn(store).deleteUnder(`${uid} `);

/**
 * Answers questions about a session with quotes from its transcript. Each user and each guest has a separate
 * conversation.
 */
export const conferenceChat: Controller = (context) => {
  const conversations = conversationsIn(context);
  /** Events of running and recent answers, by conversation and idempotency key. */
  const eventLogs = new Map<string, EventLog<object>>();

  /** Maps the conversation of a guest who has signed in to the conversation of their account. */
  const takenTo = new Map<string, string>();

  /** Moves a guest's conversation to their account after they have signed in. */
  function takeAlong(guest: string, user: string) {
    const asked = conversations.get(guest);
    if (!asked) return;
    const own = conversations.get(user);
    const messages = [...(own?.messages ?? []), ...asked.messages];
    conversations.put(user, { ...(own ?? asked), messages });
    conversations.delete(guest);
    takenTo.set(guest, user);
  }

  function place(call: ApiRequest) {
    const { uid, session } = publishedSession(context, call);
    const guest = `${call.visitor()} ${session.sessionId}`;
    const id = call.uid ? `${call.uid} ${session.sessionId}` : guest;
    if (id !== guest) takeAlong(guest, id);
    const history =
      conversations.get(id) ??
      // An empty conversation isn't stored, so its id is calculated. Each request gets the same id.
      create(GetConferenceChatHistoryResponseSchema, {
        conversationId: context.state.sign('conversation', id),
      });
    const acceptingMessages = session.status !== ConferenceSessionStatus.CANCELLED;
    return { id, uid, session, history: { ...history, acceptingMessages } };
  }

  function expectConversation(known: { conversationId: string }, wanted: string) {
    if (!wanted || wanted === known.conversationId) return;
    throw new HttpError(404, 'CONFERENCE_CHAT_NOT_FOUND', 'There is no such conversation');
  }

  function history(call: ApiRequest) {
    const { conversationId, page: wanted } = read(GetConferenceChatHistoryRequestSchema, call);
    const { history: found } = place(call);
    expectConversation(found, conversationId);
    // The first page holds the newest messages, so the list is reversed before it is cut into pages.
    const { page, pageInfo } = cursorPage(found.messages.toReversed(), wanted, 100);
    const messages = page.toReversed();
    const about = { ...found, $typeName: undefined };
    return reply(GetConferenceChatHistoryResponseSchema, { ...about, messages, pageInfo });
  }

  /** Returns what the speakers of the quoted lines have said on other occasions. */
  function knowledgeOf(
    broadcast: ConferenceBroadcast,
    quoted: TranscriptSegment[],
  ): MessageInitShape<typeof ConferenceChatSourceSchema>[] {
    const { bindings, knowledge = [] } = broadcastRecordingOf(context, broadcast)!;
    const speakers = quoted.map(({ speaker }) => speaker?.speakerId);
    const listed = bindings
      .filter(({ transcriptSpeakerId }) => speakers.includes(transcriptSpeakerId))
      .map(({ speakerId }) => speakerId);
    return knowledge
      .filter(({ speakerId }) => listed.includes(speakerId))
      .map(({ speakerId, publishedAt, ...about }) => ({
        source: {
          case: 'knowledge',
          value: {
            ...about,
            source: EvidenceRefSource.VORLANE_CONFERENCE_SPEAKER_HISTORY,
            speakerAuthorityId: speakerId,
            publishedAt: timestampOf(publishedAt),
          },
        },
      }));
  }

  function answerTo(
    { message, transcript }: ConferenceChatRequest,
    broadcast: ConferenceBroadcast | undefined,
    texts: AssistantTexts,
  ): Answer {
    const lines = broadcast ? linesOf(context, broadcast) : [];
    const quoted = lines.filter(({ segmentId }) => segmentId === transcript?.segmentId);
    const around = quoted.flatMap((line) => {
      const index = lines.indexOf(line);
      return lines.slice(Math.max(0, index - 1), index + 2);
    });
    const found =
      around.length > 0
        ? around.map((segment) => ({ segment, text: segment.text }))
        : findLines(lines, message);
    if (!broadcast || found.length === 0) return { text: texts.notSaid };
    const said = found.map(
      ({ segment, text }) =>
        `> ${text}\n>\n> — ${segment.speaker?.displayName}, ${clock(segment.startMs)}`,
    );
    const segments = found.map(({ segment }) => segment);
    return {
      text: `${texts.said}\n\n${said.join('\n\n')}`,
      sources: [
        ...segments.map((segment) => ({
          source: { case: 'transcript' as const, value: sourceIn(broadcast, segment) },
        })),
        ...knowledgeOf(broadcast, segments),
      ],
      contextSequence: BigInt(lines.length),
    };
  }

  function quotedIn(
    { transcript }: ConferenceChatRequest,
    caller: number,
    open: Parameters<typeof shownBroadcast>[2],
  ): TranscriptSource | undefined {
    if (!transcript) return undefined;
    const broadcast = shownBroadcast(context, caller, open, transcript.broadcastId);
    const line =
      broadcast &&
      linesOf(context, broadcast).find(({ segmentId }) => segmentId === transcript.segmentId);
    if (!line)
      throw new HttpError(409, 'CONFERENCE_CHAT_TRANSCRIPT_STALE', 'The quoted line was deleted');
    return { ...sourceIn(broadcast, line), eventSequence: transcript.eventSequence };
  }

  function ask(call: ApiRequest): AsyncIterable<object> {
    const request = read(ConferenceChatRequestSchema, call);
    const { id, uid, session, history: known } = place(call);
    const key = request.idempotency?.key || randomUUID();
    if (request.message.length + key.length > longestQuestion)
      throw new HttpError(400, 'CONFERENCE_CHAT_TOO_LONG', 'The question is too long');
    const begun = eventLogs.get(`${id} ${key}`);
    if (begun) return begun.follow(request.afterSequence);
    expectConversation(known, request.conversationId);
    if (!known.acceptingMessages)
      throw new HttpError(409, 'CONFERENCE_CHAT_CLOSED', 'The session accepts no more questions');

    const { conversationId } = known;
    const transcript = quotedIn(request, call.uid, { uid, session });
    const broadcast = chosenBroadcast(context, uid, session.sessionId, transcript?.broadcastId);
    const earlier = known.messages.find(({ messageId }) => messageId === `${answerPrefix}${key}`);
    const texts = assistantTexts[languageFor(call.headers['accept-language'])];
    let answer: Answer = earlier
      ? { text: earlier.content, sources: earlier.sources }
      : answerTo(request, broadcast, texts);
    const log = new EventLog<object>();
    // A client that received the beginning of the answer before the service restarted gets the whole answer in one
    // event.
    const isNew = request.afterSequence === 0;
    const send = (event: ChatEvent) => {
      const sequence = request.afterSequence + log.events.length + 1;
      const message = create(ConferenceChatResponseSchema, { conversationId, sequence, event });
      log.add(toJson(ConferenceChatResponseSchema, message));
    };

    async function streamAnswer() {
      for (const text of isNew ? answer.text!.split(/(?<= )/) : []) {
        send({ case: 'delta', value: { text } });
        await wait(msBetweenWords, undefined, { ref: false });
        await context.processingHeld;
      }
      // If a quoted line was deleted while the answer was being sent, replace the answer by one without quotes.
      if (broadcast && quotesDeleted(context, broadcast)({ sources: answer.sources }))
        answer = answerTo(request, undefined, texts);
      if (!earlier) keepAnswer(answer);
      send({ case: 'completed', value: answer });
      log.end();
      await wait(repeatMs, undefined, { ref: false });
      eventLogs.delete(`${id} ${key}`);
    }

    /**
     * Stores the answer below its question. If a guest has signed in since asking, the question is in the conversation
     * of the guest's account.
     */
    function keepAnswer({ text: content, sources }: Answer) {
      for (const place of [id, takenTo.get(id) ?? '']) {
        const conversation = conversations.get(place);
        const question =
          conversation?.messages.findIndex(({ messageId }) => messageId === key) ?? -1;
        if (!conversation || question < 0) continue;
        const messageId = `${answerPrefix}${key}`;
        const said = messageOf({ messageId, role: Role.ASSISTANT, content, sources });
        const messages = conversation.messages.toSpliced(question + 1, 0, said);
        conversations.put(place, { ...conversation, messages });
      }
    }
    // Store the question before the answer is complete, so that users who leave early find it in the history.
    if (!known.messages.some(({ messageId }) => messageId === key)) {
      const content = request.message;
      const question = messageOf({ messageId: key, role: Role.USER, content, transcript });
      conversations.put(id, { ...known, messages: [...known.messages, question] });
    }
    if (isNew) eventLogs.set(`${id} ${key}`, log);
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

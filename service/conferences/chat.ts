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
/** Clients take 3000 signs, of which some are written with a dozen letters. */
const longestQuestion = 36_000;
/** For so long, whoever has lost an answer hears it again as it was told; later it stands in the conversation. */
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

/** By user, or visitor who has not signed in, and session. */
const conversationsIn = ({ state }: Pick<Store, 'state'>) =>
  state.table<GetConferenceChatHistoryResponse>('conference_chat', {
    toJson: (history) => toJson(GetConferenceChatHistoryResponseSchema, history),
    fromJson: (json) => fromJson(GetConferenceChatHistoryResponseSchema, json, { lenient: true }),
  });

/** They quote what was said in the session. */
export const forgetConversations = (store: Store, { sessionId }: ConferenceSession) =>
  conversationsIn(store).erase((_, id) => id.endsWith(` ${sessionId}`));

type Named = Pick<ConferenceBroadcast, 'broadcastId'>;

/** What tells whether a message quotes the broadcast with words that are no longer in it. */
function quotesDeleted(store: Store, { broadcastId }: Named) {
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

/** What quotes deleted words of these broadcasts goes with them, a question together with its answer. */
export function forgetQuotesOf(store: Store, broadcasts: Named[]) {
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

/** Questions about a session, answered with what was said in it. Each user and each guest has a conversation of their own. */
export const conferenceChat: Controller = (context) => {
  const conversations = conversationsIn(context);
  /** Answers that are being told, or were, by visitor and idempotency key. */
  const told = new Map<string, EventLog<object>>();

  /** Where the conversations of guests are who have signed in since. */
  const takenTo = new Map<string, string>();

  /** What somebody has asked before they signed in goes with them. */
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
      // It is kept from the first question on, under the same id.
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
    // What was said last is read first, and the pages after it go back.
    const { page, pageInfo } = cursorPage(found.messages.toReversed(), wanted, 100);
    const messages = page.toReversed();
    const about = { ...found, $typeName: undefined };
    return reply(GetConferenceChatHistoryResponseSchema, { ...about, messages, pageInfo });
  }

  /** What is known of the speakers whose words are quoted. */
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
      throw new HttpError(
        409,
        'CONFERENCE_CHAT_TRANSCRIPT_STALE',
        'The line is not there any more',
      );
    return { ...sourceIn(broadcast, line), eventSequence: transcript.eventSequence };
  }

  function ask(call: ApiRequest): AsyncIterable<object> {
    const request = read(ConferenceChatRequestSchema, call);
    const { id, uid, session, history: known } = place(call);
    const key = request.idempotency?.key || randomUUID();
    if (request.message.length + key.length > longestQuestion)
      throw new HttpError(400, 'CONFERENCE_CHAT_TOO_LONG', 'The question is too long');
    const begun = told.get(`${id} ${key}`);
    if (begun) return begun.follow(request.afterSequence);
    expectConversation(known, request.conversationId);
    if (!known.acceptingMessages)
      throw new HttpError(409, 'CONFERENCE_CHAT_CLOSED', 'The session takes no more questions');

    const { conversationId } = known;
    const transcript = quotedIn(request, call.uid, { uid, session });
    const broadcast = chosenBroadcast(context, uid, session.sessionId, transcript?.broadcastId);
    const earlier = known.messages.find(({ messageId }) => messageId === `${answerPrefix}${key}`);
    const texts = assistantTexts[languageFor(call.headers['accept-language'])];
    let answer: Answer = earlier
      ? { text: earlier.content, sources: earlier.sources }
      : answerTo(request, broadcast, texts);
    const log = new EventLog<object>();
    // Who has heard the beginning before a restart gets the rest at once, however often.
    const isNew = request.afterSequence === 0;
    const tell = (event: ChatEvent) => {
      const sequence = request.afterSequence + log.events.length + 1;
      const message = create(ConferenceChatResponseSchema, { conversationId, sequence, event });
      log.add(toJson(ConferenceChatResponseSchema, message));
    };

    async function tellAll() {
      for (const text of isNew ? answer.text!.split(/(?<= )/) : []) {
        tell({ case: 'delta', value: { text } });
        await wait(msBetweenWords, undefined, { ref: false });
        await context.processingHeld;
      }
      // Deleted meanwhile, it is quoted no more.
      if (broadcast && quotesDeleted(context, broadcast)({ sources: answer.sources }))
        answer = answerTo(request, undefined, texts);
      if (!earlier) keepAnswer(answer);
      tell({ case: 'completed', value: answer });
      log.end();
      await wait(repeatMs, undefined, { ref: false });
      told.delete(`${id} ${key}`);
    }

    /** Below its question, if that is still there: its visitor may have signed in meanwhile, or it was deleted. */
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
    // Whoever leaves before the answer ends finds the question at least.
    if (!known.messages.some(({ messageId }) => messageId === key)) {
      const content = request.message;
      const question = messageOf({ messageId: key, role: Role.USER, content, transcript });
      conversations.put(id, { ...known, messages: [...known.messages, question] });
    }
    if (isNew) told.set(`${id} ${key}`, log);
    tellAll().catch((failure: unknown) => {
      console.error(failure);
      const error = { code: 'INTERNAL_ERROR', message: String(failure) };
      tell({ case: 'failed', value: { error } });
      log.end();
      // Sent again, the question is answered anew.
      told.delete(`${id} ${key}`);
    });
    return log.follow();
  }

  return {
    calls: [['GET', '/conferences/{slug}/sessions/{session}/chat/history', 'anyone', history]],
    eventStreams: [['POST', '/conferences/{slug}/sessions/{session}/chat:stream', 'anyone', ask]],
  };
};

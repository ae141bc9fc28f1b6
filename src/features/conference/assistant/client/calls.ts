/*
 * Reads the stored chat of a session and streams answers to new questions, both through
 * `requestChat`. For an answer, `retry` runs `attempt`, which sends the question and passes the
 * response to `readAnswerStream`. `delayAfter` decides whether a failure leads to another attempt.
 * The attempts share one cursor, which moves forward as events arrive, so a later request asks
 * only for the rest of the answer.
 */
import { toSearchParams } from '#base/query.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { fromJson } from '#schema/runtime.ts';
import {
  ConferenceChatRequestSchema,
  GetConferenceChatHistoryResponseSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import { messageBody } from '#transport/calls/apiCall.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { EventStreamInterrupted } from '#transport/streams/eventStream.ts';
import { maxStreamRetries, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { chatInputTooLong, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import { type AnswerCursor, readAnswerStream } from './answerStream.ts';
import { ConferenceChatError } from './chatError.ts';
import {
  type ConferenceChatAnswerRecord,
  type ConferenceChatHistoryRecord,
  type ConferenceChatTranscriptSourceRecord,
  mapChatHistory,
} from './records.ts';
import { requestChat } from './requestChat.ts';

/** Returns messages between the visitor and the assistant of a session, page by page. */
export async function getConferenceChatHistory(
  slug: string,
  sessionId: number,
  options: { conversation_id?: string; page_token?: string; limit?: number } = {},
): Promise<ConferenceChatHistoryRecord> {
  // A limit of 0 counts as no limit, because `||` turns it into undefined.
  const query = toSearchParams({
    conversation_id: options.conversation_id,
    'page.page_token': options.page_token,
    'page.limit': options.limit || undefined,
  });
  const answer = await requestChat(
    { slug, sessionId },
    `/chat/history${query.size > 0 ? `?${query}` : ''}`,
    { headers: { Accept: 'application/json' } },
  );
  // `requestChat` throws if the response isn't ok, so this body belongs to a successful one.
  const history = await answer.json();
  return mapChatHistory(
    fromJson(GetConferenceChatHistoryResponseSchema, history, lenientReadOptions),
  );
}

export interface ConferenceChatQuestion {
  slug: string;
  /**
   * Must be a whole number, because `BigInt` throws a RangeError for fractions and NaN.
   */
  session_id: number;
  /** Id of the conversation to continue. Without an id, the question begins a new conversation. */
  conversation_id?: string;
  message: string;
  /** Transcript line that the question quotes. */
  transcript?: Pick<
    ConferenceChatTranscriptSourceRecord,
    'broadcast_id' | 'segment_id' | 'event_sequence'
  >;
}

/**
 * Runs again for each attempt. The first request has `afterSequence` 0; if the connection is lost
 * after event 3, the next one has 3 and the conversation id from the events, with the same key.
 */
const writeQuestion = (
  { slug, session_id, message, transcript }: ConferenceChatQuestion,
  { conversationId, sequence }: AnswerCursor,
  key: string,
) =>
  messageBody(ConferenceChatRequestSchema, {
    slug,
    sessionId: BigInt(session_id),
    conversationId,
    message,
    idempotency: { key },
    afterSequence: sequence,
    transcript: transcript && {
      broadcastId: BigInt(transcript.broadcast_id),
      segmentId: transcript.segment_id,
      eventSequence: transcript.event_sequence,
    },
    timeZone: deviceTimeZone(),
  });

/**
 * Returns how long to wait before the next attempt, or undefined if the failure must reach the
 * caller as it is. Once the retries are used up, it throws an error whose message can be shown to
 * the user.
 */
function delayAfter(failure: unknown, attempt: number): number | undefined {
  if (!(failure instanceof EventStreamInterrupted)) return undefined;
  if (attempt < maxStreamRetries) return streamRetryDelay(attempt);
  throw new ConferenceChatError('会议助手连接中断，请重试', { retryable: true });
}

/**
 * Sends a question to the assistant of a session and streams the answer. After a lost connection, the same answer
 * continues.
 */
export async function streamConferenceChat(
  question: ConferenceChatQuestion,
  onDelta: (text: string) => void,
  signal?: AbortSignal,
  idempotencyKey: string = randomUuid(),
): Promise<ConferenceChatAnswerRecord> {
  // Checked before the first request, so a question that is too long never reaches the service.
  if (isChatInputTooLong(question.message)) throw new ConferenceChatError(chatInputTooLong());
  // Must stay outside `attempt`: a new cursor for each attempt would start at 0 again and repeat
  // words.
  const cursor: AnswerCursor = { conversationId: question.conversation_id ?? '', sequence: 0 };
  // While this is false, a network failure goes to the caller unchanged and isn't retried.
  let isBegun = false;

  async function attempt(): Promise<ConferenceChatAnswerRecord> {
    const session = { slug: question.slug, sessionId: question.session_id };
    const { body } = await requestChat(session, '/chat:stream', {
      method: 'POST',
      headers: { Accept: 'text/event-stream', 'Content-Type': 'application/json' },
      body: JSON.stringify(writeQuestion(question, cursor, idempotencyKey)),
      signal,
    }).catch((failure: unknown) => {
      // After the first response, a failed request means that the network is still down, so try again later.
      const isUnreachable = isBegun && !(failure instanceof ConferenceChatError);
      // A `ConferenceChatError` means that the service did respond and refused, so it ends the
      // answer even during a reconnect.
      throw isUnreachable ? new EventStreamInterrupted('no connection') : failure;
    });
    isBegun = true;
    if (!body) throw new EventStreamInterrupted('no answer');
    // Failures while reading go to `retry`, not to the `catch` above, which covers only the
    // request.
    return readAnswerStream(body, cursor, onDelta);
  }

  // The idempotency key is fixed once for each call of `streamConferenceChat`, so all attempts
  // stand for one question.
  return retry(attempt, delayAfter, signal);
}

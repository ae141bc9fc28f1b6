/*
 * Turns the event stream of an answer into text pieces for the caller and one final record. The
 * cursor is changed in place and outlives a failed attempt, so a retry has to pass the same object
 * for repeated events to be skipped. Gaps and early ends throw EventStreamInterrupted; failures
 * that the service reports and unexpected events throw ConferenceChatError.
 */
import { fromJson } from '#schema/runtime.ts';
import {
  type ConferenceChatCompleted,
  type ConferenceChatFailed,
  ConferenceChatResponseSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { EventStreamInterrupted, readEventStream } from '#transport/streams/eventStream.ts';
import { ConferenceChatError } from './chatError.ts';
import { type ConferenceChatAnswerRecord, mapChatSources } from './records.ts';

/** Position in the event stream of an answer. A retry continues from there. */
export interface AnswerCursor {
  /** Empty until the service has created the conversation. */
  conversationId: string;
  sequence: number;
}

const toAnswer = (
  conversationId: string,
  { text, sources, contextSequence }: ConferenceChatCompleted,
): ConferenceChatAnswerRecord => ({
  conversation_id: conversationId,
  text,
  sources: mapChatSources(sources),
  context_sequence: contextSequence,
});

const failureOf = ({ error }: ConferenceChatFailed): ConferenceChatError =>
  new ConferenceChatError(error?.message || '会议助手暂时无法回答', {
    code: error?.code,
    retryable: error?.retry?.retryable,
  });

/** Reads the event stream of an answer to its end, and skips events that arrived before a retry. */
export async function readAnswerStream(
  body: ReadableStream<Uint8Array>,
  cursor: AnswerCursor,
  onDelta: (text: string) => void,
): Promise<ConferenceChatAnswerRecord> {
  let answer: ConferenceChatAnswerRecord | undefined;

  await readEventStream(body, (data) => {
    const { conversationId, sequence, event } = fromJson(
      ConferenceChatResponseSchema,
      data,
      lenientReadOptions,
    );
    // An empty id accepts the conversation of the first event; from then on, each event must carry
    // the same id.
    if (cursor.conversationId && conversationId !== cursor.conversationId)
      throw new ConferenceChatError('会议助手会话标识发生变化');
    cursor.conversationId = conversationId;
    // With the cursor at 5, events 4 and 5 are skipped, 6 is handled, and 7 counts as a gap that
    // leaves the cursor at 5.
    if (sequence <= cursor.sequence) return;
    if (sequence > cursor.sequence + 1) throw new EventStreamInterrupted('events are missing');
    // Advanced before the event is handled, so a text piece isn't delivered twice after a retry.
    cursor.sequence = sequence;
    switch (event.case) {
      case 'delta':
        if (event.value.text) onDelta(event.value.text);
        break;
      case 'completed':
        answer = toAnswer(cursor.conversationId, event.value);
        break;
      case 'failed':
        throw failureOf(event.value);
      default:
        throw new ConferenceChatError('会议助手返回了未知事件');
    }
  });

  // The stream can end normally without a completed event. Text that onDelta has already received
  // is not taken back.
  if (!answer) throw new EventStreamInterrupted('the answer is incomplete');
  return answer;
}

import { fromJson } from '#schema/runtime.ts';
import {
  type ProfileChatCompletion,
  ProfileChatEventSchema,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
import { EventStreamInterrupted, readEventStream } from '#transport/streams/eventStream.ts';
import {
  mapChatArtifact,
  mapProfileChatReference,
  mapProfileChatToolCall,
  mapToolProposal,
  type ProfileChatArtifact,
  type ProfileChatReference,
  type ProfileChatToolCall,
  type ProfileChatToolProposal,
} from '../records.ts';
import { failureOfEvent } from './turnFailures.ts';

/** The functions that are called for the events of a turn, in the order of the events. */
export interface TurnListeners {
  /** Called with the next piece of the answer. */
  onDelta?: (text: string) => void;
  /** Called when a tool call begins, and with the same call id when its state changes. */
  onToolCall?: (call: ProfileChatToolCall) => void;
  onProposal?: (proposal: ProfileChatToolProposal) => void;
  onArtifact?: (artifact: ProfileChatArtifact) => void;
  /** Called with the id of the thread when the service has accepted the turn. */
  onSessionId?: (sessionId: string) => void;
}

/** The last event that was received. After a lost connection, the next request continues after this event. */
export interface ChatStreamCursor {
  sessionId: string;
  sequence: number;
}

/** The complete answer of a turn. */
export interface ChatTurnResult {
  session_id: string;
  answer: string;
  references: ProfileChatReference[];
  tool_calls: ProfileChatToolCall[];
  proposals: ProfileChatToolProposal[];
  artifacts: ProfileChatArtifact[];
}

const toResult = (sessionId: string, completion: ProfileChatCompletion): ChatTurnResult => ({
  session_id: sessionId,
  answer: completion.answer,
  references: completion.references.map(mapProfileChatReference),
  tool_calls: completion.toolCalls.map(mapProfileChatToolCall),
  proposals: completion.proposals.map(mapToolProposal),
  artifacts: completion.artifacts.map(mapChatArtifact),
});

/** Reads the events of a turn until it ends. Updates the cursor, and skips events that were received before. */
export async function readTurn(
  body: ReadableStream<Uint8Array>,
  cursor: ChatStreamCursor,
  listeners: TurnListeners,
  onActivity: () => void,
): Promise<ChatTurnResult> {
  let result: ChatTurnResult | undefined;

  await readEventStream(body, (data) => {
    const { sessionId, sequence, event } = fromJson(
      ProfileChatEventSchema,
      data,
      lenientReadOptions,
    );
    onActivity();
    if (sessionId && sessionId !== cursor.sessionId) {
      cursor.sessionId = sessionId;
      listeners.onSessionId?.(sessionId);
    }
    // Events without a number are never repeated.
    if (sequence > 0) {
      if (sequence <= cursor.sequence) return;
      cursor.sequence = sequence;
    }
    switch (event.case) {
      case 'delta':
        if (event.value.text) listeners.onDelta?.(event.value.text);
        break;
      case 'toolCall':
        listeners.onToolCall?.(mapProfileChatToolCall(event.value));
        break;
      case 'proposal':
        listeners.onProposal?.(mapToolProposal(event.value));
        break;
      case 'artifact':
        listeners.onArtifact?.(mapChatArtifact(event.value));
        break;
      case 'completed':
        result = toResult(cursor.sessionId, event.value);
        break;
      case 'failed':
        throw failureOfEvent(event.value.error);
    }
  });

  if (!result) throw new EventStreamInterrupted('the turn did not end');
  return result;
}

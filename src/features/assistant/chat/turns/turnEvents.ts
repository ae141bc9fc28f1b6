import { fromJson } from '#schema/runtime.ts';
import {
  type ProfileChatCompletion,
  ProfileChatEventSchema,
} from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { EventStreamInterrupted, readEventStream } from '#transport/streams/eventStream.ts';
import { lenientReadOptions } from '#transport/calls/replyChecks.ts';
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

/** Who is told what happens in a turn, in the order in which it happens. */
export interface TurnListeners {
  /** The next piece of the answer. */
  onDelta?: (text: string) => void;
  /** A tool call that began, or that went on: then it has the id of the earlier one. */
  onToolCall?: (call: ProfileChatToolCall) => void;
  onProposal?: (proposal: ProfileChatToolProposal) => void;
  onArtifact?: (artifact: ProfileChatArtifact) => void;
  /** The thread of the turn, once the service has taken it. */
  onSessionId?: (sessionId: string) => void;
}

/** How far a turn has been heard; a new attempt goes on from there. */
export interface ChatStreamCursor {
  sessionId: string;
  sequence: number;
}

/** The whole answer to a turn. */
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

/** Follows the events of a turn to its end. Moves the cursor, and skips what was heard before. */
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
    // Events without a number are never sent twice.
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

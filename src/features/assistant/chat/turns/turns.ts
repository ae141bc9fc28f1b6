import type { JsonObject } from '@bufbuild/protobuf';
import { asText } from '#base/asText.ts';
import { isRecord } from '#base/isRecord.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { t } from '#i18n/texts.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  ProfileChatToolProposalDecision,
  ResolveProfileChatToolProposalRequestSchema,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import { ProfileChatRequestSchema } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { ProfileChatExecutionMode } from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { messageBody, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { EventStreamInterrupted } from '#transport/streams/eventStream.ts';
import { maxStreamRetries, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { chatInputTooLong, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import type { ExecutionMode } from '../executionMode.ts';
import { type ChatInput, inputPartsToWire } from '../input.ts';
import {
  type ChatStreamCursor,
  type ChatTurnResult,
  readTurn,
  type TurnListeners,
} from './turnEvents.ts';
import { isServiceBusy, ProfileChatClientError, turnInterrupted } from './turnFailures.ts';
import { firstEventWithinMs, withWatchdog } from './turnWatchdog.ts';

interface TurnOptions extends TurnListeners {
  /** Identifies the turn. A request with the same key resumes an interrupted turn. */
  idempotencyKey?: string;
  signal?: AbortSignal;
}

interface TurnCall {
  path: string;
  /** Returns the body of the next request, which continues after the last received event. */
  request: (cursor: ChatStreamCursor) => JsonObject;
  /** Returns the milliseconds until the next attempt, or undefined to give up. `attempt` is 0 for the first failure. */
  delayAfter: (failure: unknown, attempt: number) => number | undefined;
}

async function attemptTurn(
  call: TurnCall,
  cursor: ChatStreamCursor,
  listeners: TurnListeners,
  signal: AbortSignal,
  onActivity: () => void,
): Promise<ChatTurnResult> {
  const request = apiClient.post<ReadableStream | null>(call.path, call.request(cursor), {
    headers: { Accept: 'text/event-stream' },
    responseType: 'stream',
    timeoutMs: firstEventWithinMs,
    signal,
  });
  const { data, status } = await request.catch((failure: unknown) => {
    // The service no longer stores the events of this turn, so the turn can't be resumed.
    throw isNotFoundError(failure) && cursor.sequence > 0 ? turnInterrupted() : failure;
  });
  if (!data) throw new ProfileChatClientError(t('errors.profileChatRequestFailed', { status }));
  return readTurn(data, cursor, listeners, onActivity);
}

const runTurn = (
  call: TurnCall,
  { signal: callerSignal, ...listeners }: TurnOptions,
): Promise<ChatTurnResult> =>
  withWatchdog(callerSignal, (signal, onActivity) => {
    const cursor = { sessionId: '', sequence: 0 };
    let triedAt = Date.now();
    const attempt = () => {
      // The device has slept before the service accepted the question. The user decides whether to send it again.
      if (!cursor.sessionId && !isStillWanted('continue', triedAt)) throw turnInterrupted();
      triedAt = Date.now();
      return attemptTurn(call, cursor, listeners, signal, onActivity);
    };
    return retry(attempt, call.delayAfter, signal);
  });

const maxBusyMs = 60_000;
const steadyDelayMs = 5000;

/**
 * Returns a function that says how long to wait before the next attempt. Gives up on a busy service after one minute,
 * except for questions with files, which take the service longer.
 */
function patientDelay({ content }: ChatInput, onRetry?: (retry: number) => void) {
  const hasFiles = content.some(({ type }) => type === 'file' || type === 'image');
  let busySince: number | undefined;
  let retries = 0;

  return (failure: unknown, attempt: number): number | undefined => {
    const isBusy = isServiceBusy(failure);
    // After any other failure, the minute begins again.
    if (!isBusy) busySince = undefined;
    if (!isBusy && !(failure instanceof EventStreamInterrupted)) return undefined;
    if (isBusy && !hasFiles) {
      busySince ??= Date.now();
      if (Date.now() - busySince >= maxBusyMs)
        throw new ProfileChatClientError(t('errors.profileChatBusy'));
      retries += 1;
      onRetry?.(retries);
    }
    return attempt < maxStreamRetries ? streamRetryDelay(attempt) : steadyDelayMs;
  };
}

/** Sends a question and streams the answer. */
export async function chatWithProfileStream({
  input,
  sessionId = '',
  idempotencyKey = randomUuid(),
  onRetry,
  ...options
}: TurnOptions & {
  input: ChatInput;
  /** The id of the thread. Without an id, the question begins a new thread. */
  sessionId?: string;
  /** Called before each new attempt while the service is busy. The first call gets 1. */
  onRetry?: (retry: number) => void;
}): Promise<ChatTurnResult> {
  const text = input.content.map((part) => (part.type === 'text' ? part.text : '')).join('');
  if (isChatInputTooLong(text)) throw new ProfileChatClientError(chatInputTooLong());

  const request = (cursor: ChatStreamCursor) =>
    messageBody(ProfileChatRequestSchema, {
      sessionId: cursor.sessionId || sessionId,
      idempotency: { key: idempotencyKey },
      afterSequence: cursor.sequence,
      timeZone: deviceTimeZone(),
      content: inputPartsToWire(input.content),
      page: input.page,
      includeToolEvents: true,
      starterId: input.starter_id,
      invokedSkill: input.invoked_skill,
      projectId: input.project_id,
      executionMode: enumValue(ProfileChatExecutionMode, input.execution_mode ?? 'ask'),
    });

  const delayAfter = patientDelay(input, onRetry);
  return runTurn({ path: '/profile/chat:stream', request, delayAfter }, options);
}

function briefDelay(failure: unknown, attempt: number): number | undefined {
  if (!(failure instanceof EventStreamInterrupted)) return undefined;
  if (attempt === maxStreamRetries) throw turnInterrupted();
  return streamRetryDelay(attempt);
}

/** Approves or discards a proposal, and streams the assistant's answer. */
export async function resolveProfileChatToolProposal({
  proposalId,
  sessionId,
  decision,
  arguments: chosenArguments,
  executionMode,
  idempotencyKey = randomUuid(),
  ...options
}: TurnOptions & {
  proposalId: string;
  sessionId: string;
  decision: 'approve' | 'discard';
  /** The arguments for the tool. Set only for an approval. */
  arguments?: JsonObject;
  executionMode: ExecutionMode;
}): Promise<ChatTurnResult> {
  const request = ({ sequence }: ChatStreamCursor) =>
    messageBody(ResolveProfileChatToolProposalRequestSchema, {
      proposalId,
      sessionId,
      decision: enumValue(ProfileChatToolProposalDecision, decision),
      arguments: chosenArguments,
      afterSequence: sequence,
      timeZone: deviceTimeZone(),
      includeToolEvents: true,
      idempotency: { key: idempotencyKey },
      executionMode: enumValue(ProfileChatExecutionMode, executionMode),
    });

  const address = path`/profile/chat/proposals/${proposalId}:resolve`;
  return runTurn({ path: address, request, delayAfter: briefDelay }, options);
}

/** Stops the turn with this key. Returns the id of its thread, or undefined if the service doesn't send one. */
export async function stopProfileChat(
  idempotencyKey: string,
  sessionId?: string,
): Promise<string | undefined> {
  const body = { idempotency_key: idempotencyKey, session_id: sessionId };
  const { data } = await apiClient.post('/profile/chat:stop', body, { keepalive: true });
  return (isRecord(data) && asText(data.session_id)) || undefined;
}

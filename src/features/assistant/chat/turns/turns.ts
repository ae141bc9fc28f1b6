import type { JsonObject } from '@bufbuild/protobuf';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  ProfileChatToolProposalDecision,
  ResolveProfileChatToolProposalRequestSchema,
} from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import { ProfileChatRequestSchema } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { ProfileChatExecutionMode } from '#schema/vorlane/profile/v1/chat_tool_pb.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { retry } from '#base/retry.ts';
import { messageBody, path } from '#transport/calls/apiCall.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { EventStreamInterrupted } from '#transport/streams/eventStream.ts';
import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { asText } from '#base/asText.ts';
import { maxStreamRetries, streamRetryDelay } from '#transport/streams/streamRetry.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { t } from '#i18n/texts.ts';
import type { ExecutionMode } from '../executionMode.ts';
import { type ChatInput, inputPartsToWire } from '../input.ts';
import { chatInputTooLong, isChatInputTooLong } from '#ui/form/chatInputLimit.ts';
import {
  type ChatStreamCursor,
  type ChatTurnResult,
  readTurn,
  type TurnListeners,
} from './turnEvents.ts';
import { isServiceBusy, ProfileChatClientError, turnInterrupted } from './turnFailures.ts';
import { firstEventWithinMs, withWatchdog } from './turnWatchdog.ts';

interface TurnOptions extends TurnListeners {
  /** Names the turn: sent again with the same key, one that broke off goes on. */
  idempotencyKey?: string;
  signal?: AbortSignal;
}

interface TurnCall {
  path: string;
  /** The request of the next attempt, which goes on after what was heard. */
  request: (cursor: ChatStreamCursor) => JsonObject;
  /** How long to wait after a failed attempt, counted from 0. Without an answer the turn fails with it. */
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
    timeout: firstEventWithinMs,
    signal,
  });
  const { data, status } = await request.catch((failure: unknown) => {
    // The service no longer keeps what it would have to go on with.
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
      // The device has slept: what the service has not taken by now waits for another press.
      if (!cursor.sessionId && !isStillWanted('goOn', triedAt)) throw turnInterrupted();
      triedAt = Date.now();
      return attemptTurn(call, cursor, listeners, signal, onActivity);
    };
    return retry(attempt, call.delayAfter, signal);
  });

const busyForAtMost = 60_000;
const steadyDelay = 5000;

/** Waits for a busy service for a minute. With files, whose reading takes long, as long as the turn may last. */
function patientDelay({ content }: ChatInput, onRetry?: (retry: number) => void) {
  const hasFiles = content.some(({ type }) => type === 'file' || type === 'image');
  let busySince: number | undefined;
  let retries = 0;

  return (failure: unknown, attempt: number): number | undefined => {
    const isBusy = isServiceBusy(failure);
    // It has taken the turn since.
    if (!isBusy) busySince = undefined;
    if (!isBusy && !(failure instanceof EventStreamInterrupted)) return undefined;
    if (isBusy && !hasFiles) {
      busySince ??= Date.now();
      if (Date.now() - busySince >= busyForAtMost)
        throw new ProfileChatClientError(t('errors.profileChatBusy'));
      retries += 1;
      onRetry?.(retries);
    }
    return attempt < maxStreamRetries ? streamRetryDelay(attempt) : steadyDelay;
  };
}

/** Sends a turn and follows the answer. */
export async function chatWithProfileStream({
  input,
  sessionId = '',
  idempotencyKey = randomUuid(),
  onRetry,
  ...options
}: TurnOptions & {
  input: ChatInput;
  /** The thread to go on with. Without one the turn begins a new thread. */
  sessionId?: string;
  /** Told before each new attempt, counted from 1, when the service is busy. */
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

/** Approves or discards what the assistant proposes, and follows how the turn goes on. */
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
  /** With an approval: what to run with. */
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

/** Ends the turn with this key. Gives the thread that it belongs to, if the service tells. */
export async function stopProfileChat(
  idempotencyKey: string,
  sessionId?: string,
): Promise<string | undefined> {
  const body = { idempotency_key: idempotencyKey, session_id: sessionId };
  const { data } = await apiClient.post('/profile/chat:stop', body, { keepalive: true });
  return (isRecord(data) && asText(data.session_id)) || undefined;
}

import { isSameJson } from '#base/isSameJson.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { randomUuid } from '#base/random.ts';
import { retry } from '#base/retry.ts';
import { cutWords } from '#base/truncate.ts';
import { t } from '#i18n/texts.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import { type Draft, joinTexts, withoutSent } from '../drafts/draft.ts';
import { placeOf } from '../drafts/storedTexts.ts';
import { type ChatInput, toChatInput } from '../input.ts';
import {
  withQuestionId,
  type ChatMessageView,
  type ChatThread,
  isAnswering,
  runningTurn,
  type Turn,
  unansweredTurn,
} from '../threads/thread.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { Threads } from '../threads/threads.ts';
import { chatFailureOf } from './turnFailures.ts';
import { turnStream } from './turnStream.ts';
import { forgetTurn, turnUnderWay } from './turnsUnderWay.ts';

/** The maximum length of a title that is taken from the first question. The service generates a better title later. */
const maxTitleFromQuestion = 20;

const userMessage = (id: string, input: ChatInput): ChatMessageView => ({
  id,
  role: 'user',
  text: input.display_text.trim(),
  inputReferences: input.input_references,
  at: Date.now(),
});

/** Removes a failed answer, because the service will stream the whole answer again. */
const withoutFailedAnswer = (messages: ChatMessageView[]): ChatMessageView[] =>
  messages.at(-1)?.status === 'failed' ? messages.slice(0, -1) : messages;

const titleFrom = ({ display_text }: ChatInput): string =>
  cutWords(display_text.trim(), maxTitleFromQuestion);

/**
 * Removes a question that the service hasn't received. Keeps the question during a stop request, because the service
 * may have received it.
 */
const sentMessages = ({ messages, turn, stopping }: ChatThread): ChatMessageView[] =>
  turn?.state === 'unsent' && !stopping && messages.at(-1)?.role === 'user'
    ? messages.slice(0, -1)
    : messages;

/**
 * Removes a sent question from the text field. If the last question from the field has failed and isn't sent again now,
 * its text returns to the field.
 */
function takeFromField(
  { draft, turn, unreceivedText }: ChatThread,
  question: Draft,
): Partial<ChatThread> {
  const added = withoutSent(draft, question);
  const hasFailed = turn?.state === 'failed' && unreceivedText !== question.text.trim();
  const text = hasFailed && unreceivedText ? joinTexts([unreceivedText, added.text]) : added.text;
  return {
    draft: { ...added, text },
    // A suggested question was never in the field, and doesn't return there.
    unreceivedText: draft.text.startsWith(question.text) ? question.text.trim() : undefined,
    preparing: undefined,
  };
}

/**
 * Returns the key under which the same question was sent before a reload. With this key, the service doesn't answer the
 * question twice.
 */
function interruptedKey(thread: ChatThread, input: ChatInput): string | undefined {
  const interrupted = thread.turn ? undefined : turnUnderWay(placeOf(thread));
  // After a long pause, the user wants a new answer to the same words.
  if (!interrupted || !isStillWanted('continue', interrupted.sentAt)) return undefined;
  // The same words can be about another file, or leave the assistant more freedom.
  const sameTurn = ({ content, execution_mode }: ChatInput) => [content, execution_mode];
  return isSameJson(sameTurn(interrupted.input), sameTurn(input))
    ? interrupted.idempotencyKey
    : undefined;
}

/** Creates the actions that send, stop, retry and continue turns. */
export function turnActions(threads: Threads, signal: AbortSignal) {
  const { get, find, change, setThreadId } = threads;

  /** Asks the service to stop a turn. Returns whether the service had received the question. */
  const requestStop = async (key: string, idempotencyKey: string): Promise<boolean> => {
    const threadId = find(key)?.threadId;
    // Retry after a network failure. Otherwise the assistant would continue a turn that the user has stopped.
    const stop = () => chatTurnsApi.stopProfileChat(idempotencyKey, threadId);
    const sessionId = await retry(stop, retryDelayAfter, signal);
    if (sessionId && !threadId) setThreadId(key, sessionId);
    return sessionId !== undefined;
  };

  /**
   * Sets the final state of a stopped turn when the service has said whether it had received the question. Until then,
   * the turn is `unsent`, unless the service had already responded.
   */
  async function stopQuestion(key: string, idempotencyKey: string): Promise<boolean> {
    const stopping = requestStop(key, idempotencyKey);
    change(key, { stopping });
    const endStop = (turnWith: (input: ChatInput) => Turn, changes?: Partial<ChatThread>) =>
      change(key, ({ turn, messages }) => ({
        ...changes,
        stopping: undefined,
        // The user may have asked another question since.
        turn:
          turn?.state === 'unsent' && messages.at(-1)?.id === idempotencyKey
            ? turnWith(turn.input)
            : turn,
      }));
    try {
      const wasReceived = await stopping;
      endStop(
        (input) => ({ state: wasReceived ? 'stopped' : 'unsent', input }),
        wasReceived ? { unreceivedText: undefined } : {},
      );
      return wasReceived;
    } catch (failure) {
      endStop((input) => ({ state: 'failed', input, idempotencyKey }), {
        failure: chatFailureOf(failure),
        updatedAt: Date.now(),
      });
      return false;
    }
  }

  const streamTurn = turnStream(threads);

  /** Sends the last question in `messages`. Resolves when the answer has ended. */
  async function send(
    key: string,
    input: ChatInput,
    idempotencyKey: string,
    messages: ChatMessageView[],
  ): Promise<void> {
    const turn = { ...runningTurn({}), idempotencyKey };
    change(key, ({ title }) => ({
      turn,
      failure: undefined,
      proposalError: undefined,
      archived: false,
      title: title || titleFrom(input),
      messages,
      updatedAt: Date.now(),
    }));
    await streamTurn(key, input, turn);
  }

  /**
   * Sends a question. Resolves when the answer has ended. Stores a failure in the thread. Does nothing during another
   * answer. If the question comes from the text field, `fromField` is removed from there.
   */
  async function ask(
    question: ChatInput | string,
    key = get().activeKey,
    fromField?: Draft,
  ): Promise<void> {
    const input = { ...toChatInput(question), execution_mode: executionModeOf(get()) };
    const thread = find(key);
    if (!thread || input.content.length === 0 || isAnswering(thread)) return;
    if (fromField) change(key, takeFromField(thread, fromField));
    const idempotencyKey = interruptedKey(thread, input) ?? randomUuid();
    const passedOver = thread.proposals.map(({ proposal_id }) => proposal_id);
    const asked = { ...userMessage(idempotencyKey, input), passedOver };
    await send(key, input, idempotencyKey, [...sentMessages(thread), asked]);
  }

  return {
    send,
    ask,

    /**
     * Sends an unanswered question again. If the service may still be working on it, the turn continues with the same
     * key.
     */
    async retryAsk(): Promise<void> {
      const thread = activeThread(get());
      const turn = unansweredTurn(thread);
      if (!turn) return;
      const { key } = thread;
      const { input } = turn;
      const executionMode = executionModeOf(get());
      const isSameMode = (input.execution_mode ?? executionMode) === executionMode;
      if (!isSameMode && turn.idempotencyKey) {
        // Meanwhile, show a running turn, so that the user can stop the retry.
        const waitingTurn = runningTurn({});
        change(key, { turn: waitingTurn });
        try {
          await requestStop(key, turn.idempotencyKey);
        } catch (failure) {
          change(key, { failure: chatFailureOf(failure), turn, updatedAt: Date.now() });
          return;
        }
        // Never use this key again, because the service has ended its turn.
        forgetTurn(turn.idempotencyKey);
        // The user has stopped the retry.
        if (waitingTurn.control.signal.aborted)
          return change(key, { turn: { state: 'failed', input } });
      }
      const { messages } = find(key) ?? {};
      if (!messages) return;
      const goesOn = isSameMode && turn.idempotencyKey;
      const idempotencyKey = goesOn || randomUuid();
      await send(
        key,
        { ...input, execution_mode: executionMode },
        idempotencyKey,
        goesOn ? withoutFailedAnswer(messages) : withQuestionId(messages, idempotencyKey),
      );
    },

    /** Asks the assistant to continue a stopped answer. */
    async continueStopped(): Promise<void> {
      const { turn } = activeThread(get());
      if (turn?.state !== 'stopped') return;
      const text = t('ui2.threadView.turn.continue');
      const attached = turn.input.content.filter(({ type }) => type !== 'text');
      await ask({
        display_text: text,
        input_references: turn.input.input_references,
        content: [{ type: 'text', text }, ...attached],
      });
    },

    /** Stops the running turn of a thread. Returns whether the service had received the question. */
    async stopTurn({ key, turn, stopping }: ChatThread): Promise<boolean> {
      if (turn?.state !== 'running' || turn.control.signal.aborted) return false;
      // A question that waits for an earlier stop request hasn't been sent yet, so there is nothing to stop.
      const idempotencyKey = stopping ? undefined : turn.idempotencyKey;
      const wasReceived = idempotencyKey !== undefined && stopQuestion(key, idempotencyKey);
      turn.control.abort();
      return wasReceived;
    },
  };
}

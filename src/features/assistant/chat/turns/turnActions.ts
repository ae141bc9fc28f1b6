import { isStillWanted } from '#base/isStillWanted.ts';
import { retry } from '#base/retry.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { cutWords } from '#base/truncate.ts';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import { type ChatInput, toChatInput } from '../input.ts';
import { activeThread } from '../threads/threadLists.ts';
import {
  askedAs,
  type ChatMessageView,
  type ChatThread,
  isAnswering,
  runningTurn,
  type Turn,
  unansweredTurn,
} from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { chatFailureOf } from './turnFailures.ts';
import { turnStream } from './turnStream.ts';
import { forgetTurn, rememberTurn, type TurnUnderWay } from './turnsUnderWay.ts';

/** Until the service has found a title, the beginning of a question stands for it. */
const maxTitleFromQuestion = 20;

const userMessage = (id: string, input: ChatInput): ChatMessageView => ({
  id,
  role: 'user',
  text: input.display_text.trim(),
  inputReferences: input.input_references,
  at: Date.now(),
});

/** What was heard of an answer that goes on is told again. */
const withoutFailedAnswer = (messages: ChatMessageView[]): ChatMessageView[] =>
  messages.at(-1)?.status === 'failed' ? messages.slice(0, -1) : messages;

const titleFrom = ({ display_text }: ChatInput): string =>
  cutWords(display_text.trim(), maxTitleFromQuestion);

/** Without a question that the service never had. Until it has answered the stop, nobody knows. */
const sentMessages = ({ messages, turn, stopping }: ChatThread): ChatMessageView[] =>
  turn?.state === 'unsent' && !stopping && messages.at(-1)?.role === 'user'
    ? messages.slice(0, -1)
    : messages;

/** The turns of the threads: to ask, to stop, to go on. */
export function turnActions(
  threads: Threads,
  signal: AbortSignal,
  /** Taken when a turn begins, called when it has been answered. */
  beginLearning: () => () => void,
) {
  const { get, find, change, changeNext, name, unsent } = threads;
  /** Tells whether the service had the question. */
  const requestStop = async (key: string, idempotencyKey: string): Promise<boolean> => {
    const threadId = find(key)?.threadId;
    // Where the line has just broken, the assistant would go on with what its user has stopped.
    const stop = () => chatTurnsApi.stopProfileChat(idempotencyKey, threadId);
    const sessionId = await retry(stop, retryDelayAfter, signal);
    if (sessionId && !threadId) name(key, sessionId);
    return sessionId !== undefined;
  };

  function stopQuestion(key: string, idempotencyKey: string): void {
    const stopping = requestStop(key, idempotencyKey);
    change(key, { stopping });
    /** Only the answer tells whether the service has a question of which its page had heard nothing. */
    const settle = (turnWith: (input: ChatInput) => Turn, told?: Partial<ChatThread>) =>
      change(key, ({ turn, messages }) => ({
        ...told,
        stopping: undefined,
        turn:
          turn?.state === 'unsent' && messages.at(-1)?.id === idempotencyKey
            ? turnWith(turn.input)
            : turn,
      }));
    stopping.then(
      (wasHeard) => {
        if (wasHeard) changeNext(key, { sent: undefined });
        settle((input) => ({ state: wasHeard ? 'stopped' : 'unsent', input }));
      },
      (failure: unknown) =>
        settle((input) => ({ state: 'failed', input, idempotencyKey }), {
          failure: chatFailureOf(failure),
          updatedAt: Date.now(),
        }),
    );
  }

  const streamTurn = turnStream(threads, beginLearning);

  /** Sends the last question of these messages, and comes back when the answer has ended. */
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

  /** Sends a question, and comes back when the answer has ended. A failure stays in the thread. */
  async function ask(question: ChatInput | string, key = get().activeKey): Promise<void> {
    const input = { ...toChatInput(question), execution_mode: executionModeOf(get()) };
    const thread = find(key);
    if (!thread || input.content.length === 0 || isAnswering(thread)) return;
    const idempotencyKey = randomUuid();
    const passedOver = thread.proposals.map(({ proposal_id }) => proposal_id);
    const asked = { ...userMessage(idempotencyKey, input), passedOver };
    await send(key, input, idempotencyKey, [...sentMessages(thread), asked]);
  }

  return {
    ask,

    /** Sends again what has no answer. A turn that the service may still be at work on goes on. */
    async retryAsk(): Promise<void> {
      const thread = activeThread(get());
      const turn = unansweredTurn(thread);
      if (!turn) return;
      const { key } = thread;
      const { input } = turn;
      const executionMode = executionModeOf(get());
      const isSameMode = (input.execution_mode ?? executionMode) === executionMode;
      if (!isSameMode && turn.idempotencyKey) {
        const stopping = runningTurn({});
        change(key, { turn: stopping });
        try {
          await requestStop(key, turn.idempotencyKey);
        } catch (failure) {
          change(key, { failure: chatFailureOf(failure), turn, updatedAt: Date.now() });
          return;
        }
        // What the service has ended is not sent under the same key again, nor by a page that is loaded anew.
        forgetTurn(turn.idempotencyKey);
        // Its writer has thought better of it.
        if (stopping.control.signal.aborted)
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
        goesOn ? withoutFailedAnswer(messages) : askedAs(messages, idempotencyKey),
      );
    },

    /** Asks for the rest of an answer that the user stopped. */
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

    /**
     * Goes on with a turn of a page that was left, or offers again what had failed there. Its question may be in the
     * thread already.
     */
    resumeTurn(key: string, turn: TurnUnderWay, isAsked: boolean): void {
      const { idempotencyKey, input, rememberedAt = 0 } = turn;
      // A window may be opened again days later: what the service doesn't have by then waits for another press.
      const isLate = !isAsked && !isStillWanted('goOn', rememberedAt);
      const unsentFailure = {
        message: t('ui2.threadView.turn.sendFailed'),
        remedy: 'retry',
      } as const;
      const failure = turn.failure ?? (isLate ? unsentFailure : undefined);
      const thread = find(key)!;
      const question = userMessage(idempotencyKey, input);
      unsent.findSent(thread, question.text);
      const messages = isAsked ? thread.messages : [...thread.messages, question];
      if (!failure) return void send(key, input, idempotencyKey, messages);
      change(key, {
        turn: { state: 'failed', input, idempotencyKey },
        failure,
        title: thread.title || titleFrom(input),
        messages,
      });
      // The next question in its thread takes its place, also once the page is loaded again.
      rememberTurn({ ...turn, failure, threadKey: key });
    },

    /** Stops what the assistant does in the thread that the chat shows. */
    cancelChat(): void {
      const { key, turn, stopping } = activeThread(get());
      if (turn?.state !== 'running' || turn.control.signal.aborted) return;
      // A question that still waits for the last stop was never sent.
      if (turn.idempotencyKey && !stopping) stopQuestion(key, turn.idempotencyKey);
      turn.control.abort();
    },
  };
}

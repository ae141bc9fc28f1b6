import { cutWords } from '#base/truncate.ts';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { chatTurnsApi } from '../api.ts';
import { executionModeOf } from '../chatState.ts';
import { chatFailureOf, noChatFailure } from './chatFailure.ts';
import { type ChatInput, toChatInput } from '../input.ts';
import { activeThread } from '../threads/threadLists.ts';
import {
  askedAs,
  type ChatMessageView,
  type ChatThread,
  isAnswering,
  runningTurn,
} from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { turnStream } from './turnStream.ts';
import { forgetTurn, rememberTurn, type TurnUnderWay } from './turnsUnderWay.ts';

/** Until the service has found a title, the beginning of a question stands for it. */
const maxTitleFromQuestion = 20;

/** How a turn begins, whatever the last one left behind. */
const beginningOf = (idempotencyKey: string) => ({
  ...noChatFailure,
  turn: { ...runningTurn({}), idempotencyKey },
  archived: false,
});

const userMessage = (id: string, text: string, input: ChatInput): ChatMessageView => ({
  id,
  role: 'user',
  text,
  inputReferences: input.input_references,
  at: Date.now(),
});

/** What was heard of an answer that goes on is told again. */
const withoutFailedAnswer = (messages: ChatMessageView[]): ChatMessageView[] =>
  messages.at(-1)?.status === 'failed' ? messages.slice(0, -1) : messages;

/** Without a question that was stopped before the service had it, and so is in the thread of this page alone. */
function knownMessages({ messages, turn, chatError, stopping }: ChatThread): ChatMessageView[] {
  const isUnsent = turn?.state === 'failed' && !turn.idempotencyKey && !chatError && !stopping;
  return isUnsent && messages.at(-1)?.role === 'user' ? messages.slice(0, -1) : messages;
}

/** What was stopped before its page heard that the service has it can go on: asked again, it would be there twice. */
function stoppedUnanswered(key: string, thread?: ChatThread): Partial<ChatThread> {
  const { messages, turn, next } = thread ?? {};
  if (turn?.state !== 'failed' || messages?.at(-1)?.id !== key) return {};
  return { turn: { state: 'stopped', input: turn.input }, next: { ...next!, sent: undefined } };
}

/** The turns of the threads: to ask, to stop, to go on. */
export function turnActions(
  threads: Threads,
  /** Taken when a turn begins, called when it has been answered. */
  beginLearning: () => () => void,
) {
  const { get, find, change, name, unsent } = threads;
  /** Tells whether the service had the question. */
  const requestStop = async (key: string, idempotencyKey: string): Promise<boolean> => {
    const threadId = find(key)?.threadId;
    const sessionId = await chatTurnsApi.stopProfileChat(idempotencyKey, threadId);
    if (sessionId && !threadId) name(key, sessionId);
    return sessionId !== undefined;
  };

  const streamTurn = turnStream(threads, beginLearning);

  return {
    /** Sends a question, and comes back when the answer has ended. A failure stays in the thread. */
    async ask(question: ChatInput | string, key = get().activeKey): Promise<void> {
      const input = { ...toChatInput(question), execution_mode: executionModeOf(get()) };
      const thread = find(key);
      if (!thread || input.content.length === 0 || isAnswering(thread)) return;
      const idempotencyKey = randomUuid();
      const beginning = beginningOf(idempotencyKey);
      const text = input.display_text.trim();
      change(key, {
        ...beginning,
        proposalError: undefined,
        title: thread.title || cutWords(text, maxTitleFromQuestion),
        messages: [...knownMessages(thread), userMessage(idempotencyKey, text, input)],
        updatedAt: Date.now(),
      });
      await streamTurn(key, input, beginning.turn);
    },

    /** Sends again what failed. A turn that the service may still be at work on goes on. */
    async retryAsk(): Promise<void> {
      const { key, turn } = activeThread(get());
      if (turn?.state !== 'failed') return;
      const executionMode = executionModeOf(get());
      const isSameMode = (turn.input.execution_mode ?? executionMode) === executionMode;
      if (!isSameMode && turn.idempotencyKey) {
        const stopping = runningTurn({});
        change(key, { turn: stopping });
        try {
          await requestStop(key, turn.idempotencyKey);
        } catch (failure) {
          change(key, { ...chatFailureOf(failure), turn, updatedAt: Date.now() });
          return;
        }
        // What the service has ended is not sent under the same key again, nor by a page that is loaded anew.
        forgetTurn(turn.idempotencyKey);
        // Its writer has thought better of it.
        if (stopping.control.signal.aborted)
          return change(key, { turn: { ...turn, idempotencyKey: undefined } });
      }
      const { messages } = find(key) ?? {};
      if (!messages) return;
      const goesOn = isSameMode && turn.idempotencyKey;
      const idempotencyKey = goesOn || randomUuid();
      const beginning = beginningOf(idempotencyKey);
      change(key, {
        ...beginning,
        messages: goesOn ? withoutFailedAnswer(messages) : askedAs(messages, idempotencyKey),
        updatedAt: Date.now(),
      });
      await streamTurn(key, { ...turn.input, execution_mode: executionMode }, beginning.turn);
    },

    /** Asks for the rest of an answer that the user stopped. */
    async continueStopped(): Promise<void> {
      const { key, turn, messages } = activeThread(get());
      if (turn?.state !== 'stopped') return;
      const text = t('ui2.threadView.turn.continue');
      const input: ChatInput = {
        display_text: text,
        input_references: turn.input.input_references,
        content: [
          { type: 'text', text },
          ...turn.input.content.filter(({ type }) => type !== 'text'),
        ],
        execution_mode: executionModeOf(get()),
      };
      const idempotencyKey = randomUuid();
      const beginning = beginningOf(idempotencyKey);
      change(key, {
        ...beginning,
        messages: [...messages, userMessage(idempotencyKey, text, input)],
        updatedAt: Date.now(),
      });
      await streamTurn(key, input, beginning.turn);
    },

    /**
     * Goes on with a turn of a page that was left, or offers again what had failed there. Its question may be in the
     * thread already.
     */
    resumeTurn(key: string, turn: TurnUnderWay, isAsked: boolean): void {
      const { idempotencyKey, input, failure } = turn;
      const question = userMessage(idempotencyKey, input.display_text.trim(), input);
      unsent.findSent(find(key)!, question.text);
      const beginning = beginningOf(idempotencyKey);
      const failed = { ...failure, turn: { state: 'failed' as const, input, idempotencyKey } };
      change(key, ({ title, messages }) => ({
        ...(failure ? failed : beginning),
        title: title || cutWords(question.text, maxTitleFromQuestion),
        messages: isAsked ? messages : [...messages, question],
      }));
      // The next question in its thread takes its place, also once the page is loaded again.
      if (failure) rememberTurn({ ...turn, threadKey: key });
      else void streamTurn(key, input, beginning.turn);
    },

    /** Stops what the assistant does in the thread that the chat shows. */
    cancelChat(): void {
      const { key, turn, stopping: before } = activeThread(get());
      if (turn?.state !== 'running' || turn.control.signal.aborted) return;
      // A question that still waits for the last stop was never sent.
      if (turn.idempotencyKey && !before) {
        const { idempotencyKey } = turn;
        const stopping = requestStop(key, idempotencyKey);
        change(key, { stopping });
        const settle = (told = {}) =>
          change(key, (thread) => ({
            ...told,
            stopping: thread.stopping === stopping ? undefined : thread.stopping,
          }));
        stopping.then(
          (wasHeard) => settle(wasHeard && stoppedUnanswered(idempotencyKey, find(key))),
          (failure: unknown) => {
            const { chatError, chatErrorDiagnostics } = chatFailureOf(failure);
            settle({ chatError, chatErrorDiagnostics, updatedAt: Date.now() });
          },
        );
      }
      turn.control.abort();
    },
  };
}

import { cutWords } from '#base/truncate.ts';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { chatTurnsApi } from '../api.ts';
import { chatFailureOf, noChatFailure, noFailedTurn } from './chatFailure.ts';
import { draftOf, useDraftStore } from '../drafts.ts';
import { type ChatInput, toChatInput } from '../input.ts';
import type { RunningTurns } from './runningTurns.ts';
import { activeThread } from '../threads/threadLists.ts';
import type { ChatMessageView } from '../threads/thread.ts';
import type { Threads } from '../threads/threads.ts';
import { turnStream } from './turnStream.ts';
import { rememberTurn, type TurnUnderWay } from './turnsUnderWay.ts';

/** Until the service has found a title, the beginning of a question stands for it. */
const maxTitleFromQuestion = 20;

/** How a turn begins, whatever the last one left behind. */
const beginning = {
  ...noChatFailure,
  chatting: true,
  stoppedTurn: undefined,
  archived: false,
};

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

/** The last question under the key by which it is sent anew. */
function askedAs(messages: ChatMessageView[], id: string): ChatMessageView[] {
  const place = messages.findLastIndex(({ role }) => role === 'user');
  return place < 0 ? messages : messages.with(place, { ...messages[place]!, id });
}

/** The turns of the threads: to ask, to stop, to go on. */
export function turnActions(
  threads: Threads,
  running: RunningTurns,
  /** Taken when a turn begins, called when it has been answered. */
  beginLearning: () => () => void,
) {
  const { get, find, change, name } = threads;
  /** Stops that the service has not confirmed, by the key of the thread. */
  const pendingStops = new Map<string, Promise<void>>();

  const requestStop = async (key: string, idempotencyKey: string): Promise<void> => {
    const remoteId = find(key)?.remoteId;
    const sessionId = await chatTurnsApi.stopProfileChat(idempotencyKey, remoteId);
    if (sessionId && !remoteId) name(key, sessionId);
  };

  const streamTurn = turnStream(threads, running, beginLearning, (key) => pendingStops.get(key));

  return {
    /** Sends a question, and comes back when the answer has ended. A failure stays in the thread. */
    async ask(question: ChatInput | string, key = get().activeKey): Promise<void> {
      const input = { ...toChatInput(question), execution_mode: get().executionMode };
      const thread = find(key);
      if (!thread || input.content.length === 0 || thread.chatting) return;
      const idempotencyKey = randomUuid();
      const text = input.display_text.trim();
      change(key, {
        ...beginning,
        ...noFailedTurn,
        proposalError: undefined,
        title: thread.title || cutWords(text, maxTitleFromQuestion),
        messages: [...thread.messages, userMessage(idempotencyKey, text, input)],
        updatedAt: Date.now(),
      });
      await streamTurn(key, input, idempotencyKey);
    },

    /** Sends again what failed. A turn that the service may still be at work on goes on. */
    async retryAsk(): Promise<void> {
      const { key, chatting, failedInput, failedIdempotencyKey } = activeThread(get());
      if (!failedInput || chatting) return;
      const { executionMode } = get();
      const isSameMode = (failedInput.execution_mode ?? executionMode) === executionMode;
      if (!isSameMode && failedIdempotencyKey) {
        change(key, { chatting: true });
        try {
          await requestStop(key, failedIdempotencyKey);
        } catch (failure) {
          change(key, { ...chatFailureOf(failure), chatting: false, updatedAt: Date.now() });
          return;
        }
      }
      const { messages } = find(key) ?? {};
      if (!messages) return;
      const goesOn = isSameMode && failedIdempotencyKey;
      const idempotencyKey = goesOn || randomUuid();
      change(key, {
        ...beginning,
        ...noFailedTurn,
        messages: goesOn ? withoutFailedAnswer(messages) : askedAs(messages, idempotencyKey),
        updatedAt: Date.now(),
      });
      await streamTurn(key, { ...failedInput, execution_mode: executionMode }, idempotencyKey);
    },

    /** Asks for the rest of an answer that the user stopped. */
    async continueStopped(): Promise<void> {
      const { key, chatting, stoppedTurn, messages } = activeThread(get());
      if (!stoppedTurn || chatting) return;
      const text = t('ui2.threadView.turn.continue');
      const input: ChatInput = {
        display_text: text,
        input_references: stoppedTurn.input.input_references,
        content: [
          { type: 'text', text },
          ...stoppedTurn.input.content.filter(({ type }) => type !== 'text'),
        ],
        execution_mode: get().executionMode,
      };
      const idempotencyKey = randomUuid();
      change(key, {
        ...beginning,
        messages: [...messages, userMessage(idempotencyKey, text, input)],
        updatedAt: Date.now(),
      });
      await streamTurn(key, input, idempotencyKey);
    },

    /**
     * Goes on with a turn of a page that was left, or offers again what had failed there. Its question may be in the
     * thread already.
     */
    resumeTurn(key: string, turn: TurnUnderWay, isAsked: boolean): void {
      const { idempotencyKey, input, failure } = turn;
      const question = userMessage(idempotencyKey, input.display_text.trim(), input);
      const thread = find(key)!;
      if (draftOf(thread).trim() === question.text) useDraftStore.getState().sendDraft(thread);
      const failed = {
        ...failure,
        failedQuestion: input.display_text,
        failedInput: input,
        failedIdempotencyKey: idempotencyKey,
      };
      change(key, ({ title, messages }) => ({
        ...(failure ? failed : { ...beginning, ...noFailedTurn }),
        title: title || cutWords(question.text, maxTitleFromQuestion),
        messages: isAsked ? messages : [...messages, question],
      }));
      // The next question in its thread takes its place, also once the page is loaded again.
      if (failure) rememberTurn({ ...turn, threadKey: key });
      else void streamTurn(key, input, idempotencyKey);
    },

    /** Stops what the assistant does in the thread that the chat shows. */
    cancelChat(): void {
      const key = get().activeKey;
      const turn = running.get(key);
      if (!turn || turn.control.signal.aborted) return;
      if (turn.idempotencyKey) {
        const stop = requestStop(key, turn.idempotencyKey);
        pendingStops.set(key, stop);
        const settle = () => pendingStops.get(key) === stop && pendingStops.delete(key);
        stop.then(settle, (failure: unknown) => {
          settle();
          const { chatError, chatErrorDiagnostics } = chatFailureOf(failure);
          change(key, { chatError, chatErrorDiagnostics, updatedAt: Date.now() });
        });
      }
      turn.control.abort();
    },
  };
}

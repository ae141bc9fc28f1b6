import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { chatApi } from './api.ts';
import { type ChatState, storedExecutionMode } from './chatState.ts';
import { type ExecutionMode, isExecutionMode } from './executionMode.ts';
import { mergeArtifact } from './merging.ts';
import { proposalActions } from './proposalActions.ts';
import type { ProfileChatArtifact } from './records.ts';
import { openingActions } from './threads/openingActions.ts';
import { type ChatMessageView, isAtWork, stopThread } from './threads/thread.ts';
import { threadListActions } from './threads/threadListActions.ts';
import { activeThread } from './threads/threadLists.ts';
import { type Threads, threadsIn } from './threads/threads.ts';
import { threadResumer } from './turns/resumeThread.ts';
import { turnActions } from './turns/turnActions.ts';

/** Creates the action that loads suggested questions for a new thread. */
function starterActions({ set, get }: Threads, signal: AbortSignal) {
  const load = singleFlight(
    async (expectedBatchId: string) => {
      set({ chatStartersLoading: true });
      try {
        const ask = () => chatApi.getChatStarters(expectedBatchId);
        set({ chatStarters: await retry(ask, retryDelayAfter, signal) });
      } finally {
        set({ chatStartersLoading: false });
      }
    },
    () => '',
  );
  return {
    /** Loads the suggested questions if there are none yet. With `force`, replaces them with different ones. */
    async loadChatStarters(force = false): Promise<void> {
      const { chatStarters } = get();
      if (!chatStarters || force) await load(force ? (chatStarters?.batch_id ?? '') : '');
    },
  };
}

export function createChatSlice(
  set: (change: Partial<ChatState>) => void,
  get: () => ChatState,
  signal: AbortSignal,
) {
  const threads = threadsIn(set, get);
  signal.addEventListener('abort', () => get().threads.forEach(stopThread));
  const { send, stopTurn, ...turns } = turnActions(threads, signal);
  const history = openingActions(threads, threadResumer(threads, { send }));

  return {
    ...threadListActions(threads, signal),
    ...history,
    ...turns,
    ...proposalActions(threads),
    ...starterActions(threads, signal),
    changeDraft: threads.changeDraft,
    restoreText: threads.restoreText,
    setPreparing: threads.setPreparing,

    /** Stops the running turn of the active thread. */
    async cancelChat(): Promise<void> {
      const thread = activeThread(get());
      // Load the words that the service sent before it received the request to stop. "Continue" doesn't repeat them.
      if (await stopTurn(thread)) await history.refreshThread(thread.key);
    },

    /** Sets the execution mode. Does nothing while the assistant is answering in any thread. */
    setExecutionMode(executionMode: ExecutionMode): void {
      if (!isExecutionMode(executionMode) || get().threads.some(isAtWork)) return;
      storedExecutionMode().write(executionMode);
      set({ executionMode });
    },

    /** Updates an artifact in every message that contains it. */
    replaceArtifact(artifact: ProfileChatArtifact): void {
      const isNamedIn = ({ artifacts }: ChatMessageView) =>
        artifacts?.some(({ artifact_id }) => artifact_id === artifact.artifact_id);
      const renewed = (message: ChatMessageView) =>
        isNamedIn(message)
          ? { ...message, artifacts: mergeArtifact(message.artifacts!, artifact) }
          : message;
      set({
        threads: get().threads.map((thread) =>
          thread.messages.some(isNamedIn)
            ? { ...thread, messages: thread.messages.map(renewed) }
            : thread,
        ),
      });
    },
  };
}

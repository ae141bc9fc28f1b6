/*
 * Loads suggested questions into the state of the threads, and keeps a loading flag there while a
 * request and its retries run.
 */
import { retry } from '#base/retry.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { retryDelayAfter } from '#transport/calls/retryRunner.ts';
import { chatApi } from './api.ts';
import type { Threads } from './threads/threads.ts';

/** The questions that a new thread may begin with. */
export function starterActions({ set, get }: Threads, signal: AbortSignal) {
  const load = singleFlight(
    async (expectedBatchId: string) => {
      set({ chatStartersLoading: true });
      try {
        const ask = () => chatApi.getChatStarters(expectedBatchId);
        set({ chatStarters: await retry(ask, retryDelayAfter, signal) });
      } finally {
        // Runs after a failure, too, so the flag can't get stuck. The earlier questions then stay,
        // because they are replaced only on success.
        set({ chatStartersLoading: false });
      }
    },
    () => '',
  );
  return {
    /** With `force`, other questions than those that are there. */
    async loadChatStarters(force = false): Promise<void> {
      const { chatStarters } = get();
      // With `force`, the id of the batch on hand goes along with the request.
      if (!chatStarters || force) await load(force ? (chatStarters?.batch_id ?? '') : '');
    },
  };
}

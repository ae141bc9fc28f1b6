import { createListeners } from '#base/listeners.ts';
import { addHostListener } from '../listeners.ts';
import type { DesktopPlugins, UploadState } from './contract.ts';

/** Marks these uploads in the queue, which can contain others, too. */
export const uploadLabel = 'moment-asset';
const pollIntervalMs = 2000;

const isFinal = ({ state }: UploadState) =>
  state === 'succeeded' || state === 'failed' || state === 'cancelled';

/** Makes a call whose failure doesn't matter. */
export const quietly = (call: () => Promise<unknown>) => call().catch(() => undefined);

/** Follows the progress of uploads in the queue of the desktop application, and waits for their end. */
export function followUploads(queue: DesktopPlugins['BackgroundUpload']) {
  /** The uploads whose end is awaited, by their id in the queue. */
  const awaited = new Map<string, { handle: string; settle(state: UploadState): void }>();
  const progress = createListeners<[{ handle: string; sent: number; total: number }]>();
  let prepared: Promise<void> | undefined;

  /** Listens to the queue, and removes finished uploads of earlier pages. */
  async function prepareQueue(): Promise<void> {
    const listeners = [
      addHostListener(queue, 'state', (state) => {
        if (isFinal(state)) awaited.get(state.id)?.settle(state);
      }),
      addHostListener(queue, 'progress', ({ id, sent, total }) => {
        const handle = awaited.get(id)?.handle;
        if (handle) progress.tell({ handle, sent, total });
      }),
    ];
    await Promise.allSettled(listeners.map(({ added }) => added));
    const queued = await queue.list().catch(() => ({ uploads: [] }));
    for (const upload of queued.uploads)
      if (upload.label === uploadLabel && isFinal(upload))
        await quietly(() => queue.remove({ id: upload.id }));
  }

  return {
    progress,
    prepareOnce: () => (prepared ??= prepareQueue()),
    /** Waits for the end of an upload. The shell may not fire an event for it, so the queue is polled, too. */
    finalStateOf(id: string, handle: string) {
      let settle: (state: UploadState) => void = () => undefined;
      const ended = new Promise<UploadState>((resolve) => {
        settle = resolve;
      });
      awaited.set(id, { handle, settle });
      const timer = setInterval(async () => {
        const answer = await queue.get({ id }).catch(() => undefined);
        if (answer?.upload && isFinal(answer.upload)) settle(answer.upload);
      }, pollIntervalMs);
      const stop = () => {
        clearInterval(timer);
        awaited.delete(id);
      };
      return { ended, stop };
    },
  };
}

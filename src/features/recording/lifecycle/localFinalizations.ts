import { singleFlight } from '#base/singleFlight.ts';
import type { LocalRecordingStore } from '#hosts/desktop/adapters.ts';
import type { LocalRecording, LocalRecordingInput } from '#hosts/desktop/localRecording.ts';

const retryInterval = 30_000;

const notSaved = () => new Error('Recording could not be saved');

interface Finalization {
  attempt(): Promise<void>;
  result: Promise<LocalRecording | undefined>;
}

/** By the id of the recording on the disk, each until it has succeeded. */
const pending = new Map<string, Finalization>();

interface FinalizationOptions {
  /** How much was recorded: where that is something, a finished file must come of it. */
  capturedBytes: number;
  /** Called once for each reason that keeps the file from being finished. */
  onError(failure: Error): void;
}

/** Finishes a recording on the user's disk, and tries again for as long as that fails. */
export function finalizeDesktopLocalRecording(
  store: LocalRecordingStore,
  id: string,
  writeRest: () => Promise<void>,
  metadata: Partial<LocalRecordingInput>,
  { capturedBytes, onError }: FinalizationOptions,
): Promise<LocalRecording | undefined> {
  const running = pending.get(id);
  if (running) return running.result;

  let finish: (recording?: LocalRecording) => void;
  const result = new Promise<LocalRecording | undefined>((resolve) => (finish = resolve));
  let reported: string | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  async function finalize(): Promise<void> {
    // A file that is finished too early would lack its end for good.
    await writeRest();
    const recording = await store.finalizeActive(id, metadata);
    if (!recording && capturedBytes > 0) throw notSaved();
    pending.delete(id);
    finish(recording ?? undefined);
  }
  const tell = (failure: Error) => {
    if (failure.message !== reported) onError(failure);
    reported = failure.message;
  };
  const attempt = singleFlight(async () => {
    clearTimeout(retryTimer);
    const lateTimer = setTimeout(() => tell(notSaved()), retryInterval);
    try {
      await finalize();
    } catch (failure) {
      tell(failure as Error);
      retryTimer = setTimeout(attempt, retryInterval);
    } finally {
      clearTimeout(lateTimer);
    }
  });
  pending.set(id, { attempt, result });
  void attempt();
  return result;
}

/** Tries at once again to finish the recording files that the desktop shell could not finish yet. */
export const retryPendingLocalFinalizations = (): void =>
  pending.forEach(({ attempt }) => void attempt());

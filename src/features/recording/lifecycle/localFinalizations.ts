import { singleFlight } from '#base/singleFlight.ts';
import type { LocalRecording, LocalRecordingInput } from '#hosts/desktop/localRecording.ts';
import type { FolderFile } from '../take/folderFile.ts';

const retryIntervalMs = 30_000;

const notSaved = () => new Error('Recording could not be saved');

interface Finalization {
  attempt(): Promise<void>;
  result: Promise<LocalRecording | undefined>;
}

/** The files that are not complete yet, by the id of the recording on the disk. */
const pending = new Map<string, Finalization>();

interface FinalizationOptions {
  /** How much was recorded. If this is more than 0, an empty result counts as a failure. */
  capturedBytes: number;
  /** Called when the file can't be completed. Repeated failures with the same message are reported only once. */
  onError(failure: Error): void;
}

/** Completes the file of a recording on the user's disk, and retries until this succeeds. */
export function finalizeDesktopLocalRecording(
  file: Pick<FolderFile, 'store' | 'id' | 'write'>,
  metadata: Partial<LocalRecordingInput>,
  { capturedBytes, onError }: FinalizationOptions,
): Promise<LocalRecording | undefined> {
  const { store, id } = file;
  const running = pending.get(id);
  if (running) return running.result;

  let finish: (recording?: LocalRecording) => void;
  const result = new Promise<LocalRecording | undefined>((resolve) => (finish = resolve));
  let reported: string | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;

  async function finalize(): Promise<void> {
    // Write the remaining sound first, because nothing can be added to a complete file.
    await file.write();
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
    const lateTimer = setTimeout(() => tell(notSaved()), retryIntervalMs);
    try {
      await finalize();
    } catch (failure) {
      tell(failure as Error);
      retryTimer = setTimeout(attempt, retryIntervalMs);
    } finally {
      clearTimeout(lateTimer);
    }
  });
  pending.set(id, { attempt, result });
  void attempt();
  return result;
}

/** Retries at once to complete the files that the desktop shell could not complete before. */
export const retryPendingLocalFinalizations = (): void =>
  pending.forEach(({ attempt }) => void attempt());

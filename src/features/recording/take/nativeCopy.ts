import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { NativeMediaRecorder } from '#features/recorder/native/mediaRecorder.ts';
import type { PreparedTake } from './take.ts';

/** The phone keeps its own copy until this device has another one. */
export async function discardNativeCopy({ recorder }: PreparedTake): Promise<void> {
  if (recorder instanceof NativeMediaRecorder)
    await recorder.discard().catch(reportUnexpectedError);
}

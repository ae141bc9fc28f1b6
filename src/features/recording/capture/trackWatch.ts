import type { IsCurrent } from '../core/current.ts';
import type { NativeRecorderCapture } from '../native/capture.ts';

/** Watches what a recording hears, until the recording ends or the next one begins. */
export function watchCaptureTracks(
  _stream: MediaStream,
  _isCurrent: IsCurrent,
  _native?: NativeRecorderCapture,
): void {
  throw new Error('Not there yet');
}

export function endCaptureTrackWatch(): void {
  throw new Error('Not there yet');
}

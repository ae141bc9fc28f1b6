import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { channel } from '../channel/channel.ts';

/** Shows the live transcript as it now is. */
export function publishLiveTranscript(): void {
  const { lines: segments, partial: partialSegment } = channel.transcript;
  useRecorderStore.setState({ segments, partialSegment });
}

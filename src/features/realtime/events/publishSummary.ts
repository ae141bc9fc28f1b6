import type { LiveSummaryModel } from '#records/liveSummary/model.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { channel } from '../channel/channel.ts';

/** Takes over a changed live summary, and shows it. */
export function publishLiveSummary(liveSummary: LiveSummaryModel): void {
  if (liveSummary === channel.transcript.liveSummary) return;
  channel.transcript.liveSummary = liveSummary;
  useRecorderStore.setState({ liveSummary });
}

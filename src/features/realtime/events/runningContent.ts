/*
 * Reads the live content from the recorder store and writes changes back, so handlers need to
 * supply only a function from the old content to the new.
 */
import { showLiveContent } from '#features/recorderState/changes.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { type LiveContent, withPartialLine } from '#models/live/liveContent.ts';
import { channel } from '../channel/channel.ts';

/** Returns the transcript and the summary that the recorder shows. */
export function runningContent(): LiveContent {
  const { segments, partialSegment, liveSummary, speakerMap } = useRecorderStore.getState();
  const runId = channel.session.runId || undefined;
  return { segments, partial: partialSegment, summary: liveSummary, speakerMap, runId };
}

export function changeContent(change: (live: LiveContent) => LiveContent): void {
  const live = runningContent();
  const next = change(live);
  // The same object means no change and no update of the store. A change must therefore return a
  // new object instead of altering the one it gets.
  if (next !== live) showLiveContent(next);
}

/** Removes the unfinished line. */
export function dropPartial(): void {
  channel.counters.partialEndMs = 0;
  changeContent((live) => withPartialLine(live));
}

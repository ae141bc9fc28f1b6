/*
 * Shows a live transcript beside its summary, without a real recording. Both panels get no data as
 * props: the recorder store is filled before the first render, and later lines are written to the
 * same store. Whoever drives the page starts these additions through `addLines` on the window.
 */
import './live.css';
import { createRoot } from 'react-dom/client';
import { RecorderSummary } from '#features/live/session/RecorderSummary.tsx';
import { RecorderTranscript } from '#features/live/session/RecorderTranscript.tsx';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { emptyLiveSummary, type LiveSummaryBlock } from '#models/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';

const sentence = 'Everybody agreed to look at the numbers again before the next meeting.';
const lineOf = (number: number): LiveTranscriptSegment => ({
  id: `${number}`,
  segment_id: `${number}`,
  text: `${sentence} ${number}`,
  translations: [],
  start_ms: number * 1000,
  speaker: `${number % 4}`,
  speaker_id: `${number % 4}`,
});
const lines = Number(new URLSearchParams(location.search).get('live'));
const statements = 100;
const blockOf = (number: number, text = sentence): LiveSummaryBlock => ({
  block_id: `${number}`,
  block_type: number % 10 === 0 ? 'section_heading' : 'point',
  markdown: `${text} ${number}`,
  segment_ids: [`${number % lines}`],
});

writeRecorder({
  phase: 'recording',
  transcribeStatus: 'live',
  segments: Array.from({ length: lines }, (_, number) => lineOf(number)),
  liveSummary: {
    ...emptyLiveSummary,
    blocks: Array.from({ length: statements }, (_, number) => blockOf(number)),
  },
});
createRoot(document.getElementById('root')!).render(
  <div style={{ display: 'grid', height: '100%', gridTemplateColumns: '1fr 1fr' }}>
    <RecorderTranscript ref={null} />
    <RecorderSummary onJumpToSegment={console.info} />
  </div>,
);

/** Adds a line to the transcript, and changes the last statement of the summary. */
function addLine(): void {
  const { segments, liveSummary } = useRecorderStore.getState();
  // Ids count from 0, so the current length is the next free id.
  const line = lineOf(segments.length);
  // `with` returns a new array, so the stored one isn't changed. The last block keeps its id 99,
  // and the summary stays at 100 blocks while its text changes with each line.
  const blocks = liveSummary.blocks.with(-1, blockOf(liveSummary.blocks.length - 1, line.text));
  writeRecorder({
    segments: [...segments, line],
    liveSummary: { ...liveSummary, blocks },
  });
}

/** Adds ten lines per second. */
async function addLines(count: number): Promise<void> {
  for (let line = 0; line < count; line += 1) {
    addLine();
    // The pause also follows the last line, so the promise for 50 lines resolves after 5 seconds
    // at the earliest.
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}

// Functions of a module aren't global, so a script evaluated in the page couldn't call this one
// otherwise.
Object.assign(window, { addLines });

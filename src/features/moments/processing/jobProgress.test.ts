/*
 * Checks when a progress report may replace the one that is shown, and when a new run may take
 * over the entry of a moment. The tables go through `merged`, which stores the known progress for
 * moment 1 and merges the news into it. The last two tests call markSummaryJob and
 * mergeJobProgress on whole job records, where an unchanged record must come back as the same
 * object.
 */
import { expect, test } from 'vitest';
import { markSummaryJob, mergeJobProgress, type SummaryJobProgress } from './jobProgress.ts';

type Progress = Partial<SummaryJobProgress>;

/**
 * A given percentage makes the progress determinate. This matters because newerProgress protects
 * the shown percentage only if the shown progress is determinate.
 */
const progress = (about: Progress): SummaryJobProgress => ({
  stage: '',
  percent: 0,
  determinate: about.percent !== undefined,
  ...about,
});
const merged = (known: Progress, news: Progress) =>
  mergeJobProgress({ 1: progress(known) }, 1, progress(news))[1];

test.each<[string, Progress, Progress]>([
  ['of an earlier generation', { run_id: 'a', generation: 3 }, { run_id: 'a', generation: 2 }],
  [
    'from before the current run',
    { run_id: 'b', generation_floor: 3 },
    { run_id: 'b', generation: 2 },
  ],
  ['of another run', { run_id: 'a', generation: 3 }, { run_id: 'b', generation: 3 }],
  ['of an unknown run', { run_id: 'a' }, { run_id: 'b', generation: 3 }],
  ['that was already received', { sequence: 5, percent: 10 }, { sequence: 5, percent: 20 }],
  [
    'without a sequence while the recording is being uploaded',
    { sequence: 5, waiting_for_recording_upload: true },
    { percent: 20 },
  ],
])('ignores progress %s', (_what, known, news) => {
  expect(merged(known, news)).toEqual(progress(known));
});

// In the second case 80 percent and its stage stay, but sequence 6 is taken over, so that the same
// report would count as repeated next time. In the third case the upload may drop 20 percent to 0.
test.each<[string, Progress, Progress, Progress]>([
  [
    'replaces all progress when a newer run starts',
    { run_id: 'a', generation: 3, percent: 80 },
    { run_id: 'b', generation: 4, percent: 5 },
    { run_id: 'b', generation: 4, percent: 5 },
  ],
  [
    'never reduces the percentage',
    { run_id: 'a', generation: 3, percent: 80, stage: 'Writing', sequence: 5 },
    { percent: 40, stage: 'Reading', sequence: 6 },
    { run_id: 'a', generation: 3, percent: 80, stage: 'Writing', sequence: 6 },
  ],
  [
    'shows at once that the recording is being uploaded',
    { percent: 20, sequence: 5 },
    { waiting_for_recording_upload: true, sequence: 6 },
    { waiting_for_recording_upload: true, sequence: 6 },
  ],
])('%s', (_what, known, news, shown) => {
  // toEqual treats undefined fields as absent, which is needed because a merged report has such
  // fields.
  expect(merged(known, news)).toEqual(progress(shown));
});

test('stores progress only for moments that are being processed', () => {
  expect(mergeJobProgress({}, 1, progress({ percent: 20 }))).toEqual({});
  const begun = markSummaryJob({}, 1);
  // The key alone marks the moment, since its value is still undefined.
  expect(1 in begun).toBe(true);
  expect(mergeJobProgress(begun, 1, progress({ percent: 20 }))[1]?.percent).toBe(20);
});

test('remembers the generation of a run that has been replaced', () => {
  const jobs = { 1: progress({ run_id: 'a', generation: 3, percent: 80 }) };
  expect(markSummaryJob(jobs, 1, 'b', 2)).toBe(jobs);
  expect(markSummaryJob(jobs, 1, 'a')).toBe(jobs);
  const replaced = markSummaryJob(jobs, 1, 'b');
  // The new run has no generation of its own yet, so the floor of 3 is what rejects generation 2
  // below.
  expect(replaced[1]).toMatchObject({ run_id: 'b', generation_floor: 3, percent: 0 });
  expect(markSummaryJob(replaced, 1, 'c', 2)).toBe(replaced);
});

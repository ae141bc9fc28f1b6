import { expect, test } from 'vitest';
import { markSummaryJob, mergeJobProgress, type SummaryJobProgress } from './jobProgress.ts';

type Progress = Partial<SummaryJobProgress>;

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
  ['from before the run', { run_id: 'b', generation_floor: 3 }, { run_id: 'b', generation: 2 }],
  ['of another run', { run_id: 'a', generation: 3 }, { run_id: 'b', generation: 3 }],
  ['of an unknown run', { run_id: 'a' }, { run_id: 'b', generation: 3 }],
  ['that came before', { sequence: 5, percent: 10 }, { sequence: 5, percent: 20 }],
  [
    'that cannot know of the upload',
    { sequence: 5, waiting_for_recording_upload: true },
    { percent: 20 },
  ],
])('drops news %s', (_what, known, news) => {
  expect(merged(known, news)).toEqual(progress(known));
});

test.each<[string, Progress, Progress, Progress]>([
  [
    'a newer run begins from nothing',
    { run_id: 'a', generation: 3, percent: 80 },
    { run_id: 'b', generation: 4, percent: 5 },
    { run_id: 'b', generation: 4, percent: 5 },
  ],
  [
    'the bar never goes back',
    { run_id: 'a', generation: 3, percent: 80, stage: 'Writing', sequence: 5 },
    { percent: 40, stage: 'Reading', sequence: 6 },
    { run_id: 'a', generation: 3, percent: 80, stage: 'Writing', sequence: 6 },
  ],
  [
    'the wait for a recording shows at once',
    { percent: 20, sequence: 5 },
    { waiting_for_recording_upload: true, sequence: 6 },
    { waiting_for_recording_upload: true, sequence: 6 },
  ],
])('%s', (_what, known, news, shown) => {
  expect(merged(known, news)).toEqual(progress(shown));
});

test('only what is being processed has progress, with or without news of it', () => {
  expect(mergeJobProgress({}, 1, progress({ percent: 20 }))).toEqual({});
  const begun = markSummaryJob({}, 1);
  expect(1 in begun).toBe(true);
  expect(mergeJobProgress(begun, 1, progress({ percent: 20 }))[1]?.percent).toBe(20);
});

test('a run that replaces another remembers how new that was', () => {
  const jobs = { 1: progress({ run_id: 'a', generation: 3, percent: 80 }) };
  expect(markSummaryJob(jobs, 1, 'b', 2)).toBe(jobs);
  expect(markSummaryJob(jobs, 1, 'a')).toBe(jobs);
  const replaced = markSummaryJob(jobs, 1, 'b');
  expect(replaced[1]).toMatchObject({ run_id: 'b', generation_floor: 3, percent: 0 });
  expect(markSummaryJob(replaced, 1, 'c', 2)).toBe(replaced);
});

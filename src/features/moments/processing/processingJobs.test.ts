/*
 * Checks how processingJobs shares, replaces and releases the job of a moment. Small work
 * functions stand in for real processing, and the controller passed to them shows which job was
 * cancelled.
 */
import { expect, test, vi } from 'vitest';
import { processingJobs } from './processingJobs.ts';

/**
 * Never settles, so the first job still counts as running when the next request arrives.
 */
const endless = () => new Promise<boolean>(() => {});

test('runs one job per moment, but replaces a job whose transcript has been edited', async () => {
  const jobs = processingJobs();
  const work = vi.fn((_control: AbortController) => endless());
  const first = jobs.run(1, { kind: 'process' }, work);
  expect(jobs.run(1, { kind: 'process' }, work)).toBe(first);
  expect(jobs.run(1, { kind: 'regenerate', revision: 9 }, work)).toBe(first);
  jobs.savedTranscript(1, 4);
  // The save recorded revision 4 on the running job, and a request for revision 4 is not newer.
  expect(jobs.runAnew(1, { kind: 'regenerate', revision: 4 }, work)).toBe(first);

  const second = jobs.runAnew(1, { kind: 'regenerate', revision: 5 }, work);
  // Work starts in a microtask, so without this turn the mock would have no calls yet.
  await Promise.resolve();
  expect(second).not.toBe(first);
  expect(work.mock.calls.map(([{ signal }]) => signal.aborted)).toEqual([true, false]);
});

test('allows a new job after the previous one has finished or failed', async () => {
  const jobs = processingJobs();
  const fail = () => Promise.reject(new Error('no'));
  await expect(jobs.run(1, { kind: 'process' }, fail)).rejects.toThrow('no');
  expect(await jobs.run(1, { kind: 'process' }, async () => true)).toBe(true);
});

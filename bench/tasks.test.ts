/*
 * Checks with a small handmade trace how processor time is assigned to frames.
 */
import { expect, test } from 'vitest';
import { workOfFrames } from './tasks.ts';

const thread = { pid: 1, tid: 1, args: {} };
const task = (ts: number, dur: number, tdur: number) => ({
  ...thread,
  name: 'ThreadControllerImpl::RunTask',
  ph: 'X',
  ts,
  dur,
  tdur,
});
const frame = (ts: number, ph = 'X') => ({ ...thread, name: 'ProxyMain::BeginMainFrame', ph, ts });

test('a frame has the work from its beginning to the next one', () => {
  const trace = {
    traceEvents: [
      { ...thread, name: 'thread_name', args: { name: 'CrRendererMain' } },
      task(0, 10, 9000),
      task(20, 10, 1000),
      frame(21),
      // What leads from one thread to another is no frame.
      frame(22, 's'),
      task(40, 10, 2000),
      { ...task(45, 10, 5000), tid: 2 },
      task(60, 10, 4000),
      frame(61),
    ],
  };
  // The first frame begins inside the task at 20 and gets 1,000 + 2,000 µs, which is 3 ms. The
  // task at 0 comes too early, and the one at 45 is on another thread.
  expect(workOfFrames(Buffer.from(JSON.stringify(trace)))).toEqual([3, 4]);
});

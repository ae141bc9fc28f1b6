/*
 * Tests the playback loop and the functions that choose its delays and protocol. `play` starts
 * `keepPlaying` with a fake `open` that records each address, and returns functions that let the
 * stream fail, show a picture or stall. Fake timers move through the delays, so a test can check
 * the exact millisecond at which a stream is opened again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { keepPlaying } from './keepPlaying.ts';
import { choosePlayProtocol, sourceRefreshDelay } from './liveSource.ts';
import type { OpenStream } from './openStream.ts';

// The clock starts at 0, so an expiry can be written as the number of milliseconds from the start
// of the test.
beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

interface Stage {
  expiresAt?: string;
  /** The addresses that the service returns next. */
  renewed?: string[];
  handOver?: () => void;
}

/** Plays a fake stream that a test can interrupt. */
function play({ expiresAt = '', renewed = [], handOver }: Stage = {}) {
  const video = new EventTarget() as HTMLVideoElement;
  const opened: string[] = [];
  const statuses: string[] = [];
  let fail = () => {};
  const open: OpenStream = async (_video, { url, onFailure }) => {
    opened.push(url);
    // Replaced each time the stream is opened, so `breakAndWait` interrupts the current stream and
    // not an earlier one.
    fail = onFailure;
    return true;
  };
  const playback = keepPlaying(video, {
    source: { url: 'first', expiresAt },
    open,
    play: () => {},
    refreshSource: async () => {
      const url = renewed.shift();
      // Without an address left, the request rejects like a refused one, and `keepPlaying` must go
      // on with the address it has.
      if (!url) throw new Error('refused');
      return { url, expiresAt: '' };
    },
    failuresUntilError: 4,
    handOver,
    report: (status) => statuses.push(status),
  });
  return {
    opened,
    statuses,
    stop: playback.stop,
    breakAndWait: async (milliseconds: number) => {
      // The failure is reported twice on purpose. A stream counts as failed once, so the second
      // call must change neither the count nor the delay.
      fail();
      fail();
      await vi.advanceTimersByTimeAsync(milliseconds);
    },
    shows: () => video.dispatchEvent(new Event('playing')),
    stalls: () => video.dispatchEvent(new Event('waiting')),
  };
}

test('opens the stream again after every failure, and gets a new address after the third', async () => {
  const { opened, statuses, breakAndWait, shows } = play({ renewed: ['second'] });
  await breakAndWait(1000);
  await breakAndWait(2000);
  await breakAndWait(2999);
  // Two failures have led to two more openings, after 1000 and 2000 ms. The third waits 3000 ms,
  // so at 2999 ms the stream is still closed.
  expect(opened).toEqual(['first', 'first', 'first']);
  await vi.advanceTimersByTimeAsync(1);
  expect(opened.at(-1)).toBe('second');
  // The fourth failure in a row reaches `failuresUntilError` and reports `error`. The stream is
  // still opened again after 5000 ms, for the fifth time.
  await breakAndWait(5000);
  expect(statuses).toEqual(['loading', 'loading', 'loading', 'error']);
  shows();
  await breakAndWait(1000);
  // The picture has set the count back to 0. The next failure therefore waits only 1000 ms before
  // the sixth opening, and reports `loading` instead of `error`.
  expect(opened).toHaveLength(6);
  expect(statuses.slice(4)).toEqual(['playing', 'loading']);
});

test('opens a stream again that has stalled, but not one that is slow to start', async () => {
  const { opened, shows, stalls } = play();
  // A wait before the first picture isn't a stall, so even a minute of it opens nothing.
  stalls();
  await vi.advanceTimersByTimeAsync(60_000);
  shows();
  stalls();
  await vi.advanceTimersByTimeAsync(3000);
  // The picture returns after 3 seconds, which ends the stall before it counts as a failure.
  shows();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(opened).toHaveLength(1);
  stalls();
  // These 5 seconds cover both the time until the stall counts as a failure and the delay of 1
  // second after a first failure.
  await vi.advanceTimersByTimeAsync(5000);
  expect(opened).toHaveLength(2);
});

test('switches to another format at the second failure', async () => {
  const handOver = vi.fn();
  const { breakAndWait } = play({ handOver });
  await breakAndWait(1000);
  expect(handOver).not.toHaveBeenCalled();
  // No time has to pass, because the second failure hands over at once instead of waiting for a
  // delay.
  await breakAndWait(0);
  expect(handOver).toHaveBeenCalledOnce();
});

test('gets a new address before the old one expires, and continues to play if both are the same', async () => {
  const expiresAt = new Date(600_000).toISOString();
  const same = play({ expiresAt, renewed: ['first'] });
  const other = play({ expiresAt, renewed: ['second'] });
  const refused = play({ expiresAt });
  const stopped = play({ expiresAt, renewed: ['second'] });
  stopped.stop();
  // The address expires at 600,000 ms and is renewed 30,000 ms earlier, at 570,000 ms. One
  // millisecond before that, nothing may have changed.
  await vi.advanceTimersByTimeAsync(569_999);
  expect(other.opened).toEqual(['first']);
  await vi.advanceTimersByTimeAsync(1);
  expect(other.opened).toEqual(['first', 'second']);
  // The three keep their first stream for different reasons: the renewed address is the same, the
  // request was refused, or `stop` cleared the timer.
  for (const { opened } of [same, refused, stopped]) expect(opened).toEqual(['first']);
});

// An expiry at 20,000 ms is closer than the lead of 30,000 ms. The result would be -10,000 ms, so
// the lower limit of 1000 ms applies.
test.each([
  [new Date(20_000).toISOString(), 1000],
  ['', undefined],
])('renews an address that expires at "%s" after %s ms', (expiresAt, delay) => {
  expect(sourceRefreshDelay(expiresAt, 0)).toBe(delay);
});

// The browser decides, not the order of the list: `flv` comes first in the first row, but HLS is
// chosen. A protocol that the player doesn't know, such as `rtm`, leaves no choice.
test.each([
  [['flv', 'hls'], true, 'hls'],
  [['hls', 'flv'], false, 'flv'],
  [['hls'], false, 'hls'],
  [['rtm'], true, undefined],
])(
  'chooses from %j in a browser with its own HLS player (%s) the protocol %s',
  (protocols, playsHls, expected) => {
    const endpoints = protocols.map((protocol) => ({ protocol, url: protocol }));
    expect(choosePlayProtocol(endpoints, playsHls)).toBe(expected);
  },
);

import { isDesktopHost } from '#hosts/facts.ts';
import { showElapsed } from './changes.ts';
import { running } from './running.ts';

const second = 1000;
let ticker: ReturnType<typeof setInterval> | undefined;

function countElapsed(): void {
  const { clock } = running;
  const { startedAtHighRes, pausedAtHighRes = performance.now() } = clock;
  if (startedAtHighRes !== undefined)
    clock.elapsedSeconds = Math.floor((pausedAtHighRes - startedAtHighRes) / second);
}

/** Shows how long has been recorded, without the pauses. */
export function refreshElapsed(): number {
  countElapsed();
  const { clock } = running;
  showElapsed(Math.floor(Math.max(0, clock.offsetMs) / second + clock.elapsedSeconds));
  return clock.elapsedSeconds;
}

/** `offsetMs`: what an earlier page has recorded of it. */
export function startClock(offsetMs = 0): void {
  running.clock = { startedAtHighRes: performance.now(), offsetMs, elapsedSeconds: 0 };
  refreshElapsed();
}

/** A desktop shows the time in other windows, too. */
const isClockSeen = (): boolean => !document.hidden || isDesktopHost();

export function tickClock(): void {
  clearInterval(ticker);
  ticker = setInterval(() => (isClockSeen() ? refreshElapsed() : countElapsed()), second);
}

export function pauseClock(): void {
  running.clock.pausedAtHighRes = performance.now();
  refreshElapsed();
}

export function resumeClock(): void {
  const { clock } = running;
  if (clock.startedAtHighRes && clock.pausedAtHighRes)
    clock.startedAtHighRes += performance.now() - clock.pausedAtHighRes;
  clock.pausedAtHighRes = undefined;
}

/** The time shown stays: it is the length of what is being saved. */
export function stopClock(): void {
  clearInterval(ticker);
  refreshElapsed();
  const { offsetMs, elapsedSeconds } = running.clock;
  running.clock = { offsetMs, elapsedSeconds };
}

export function clearClock(): void {
  clearInterval(ticker);
  running.clock = { offsetMs: 0, elapsedSeconds: 0 };
}

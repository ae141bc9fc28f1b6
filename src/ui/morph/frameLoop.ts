/**
 * Called once per frame with the seconds since the previous frame. The value is 0 in the first frame, and never more
 * than 0.1.
 */
export type MorphFrameCallback = (seconds: number) => void;

const callbacks = new Set<MorphFrameCallback>();
const currentCallbacks: MorphFrameCallback[] = [];
let pendingFrame: number | undefined;
let previousTime: number | undefined;

/** Adds a callback to the frame loop that all morphing icons share. */
export function addMorphFrameCallback(callback: MorphFrameCallback): void {
  callbacks.add(callback);
  pendingFrame ??= requestAnimationFrame(runFrame);
}

export function removeMorphFrameCallback(callback: MorphFrameCallback): void {
  callbacks.delete(callback);
  if (callbacks.size > 0 || pendingFrame === undefined) return;
  cancelAnimationFrame(pendingFrame);
  pendingFrame = undefined;
  previousTime = undefined;
}

function runFrame(time: number) {
  pendingFrame = undefined;
  const elapsed = previousTime === undefined ? 0 : (time - previousTime) / 1000;
  const seconds = Math.min(Math.max(elapsed, 0), 0.1);
  previousTime = time;

  // Iterate over a copy, because callbacks may be added or removed during a frame. Use the same array for all copies,
  // so that a frame allocates nothing.
  currentCallbacks.length = 0;
  for (const callback of callbacks) currentCallbacks.push(callback);
  for (const callback of currentCallbacks) if (callbacks.has(callback)) callback(seconds);

  if (callbacks.size > 0) pendingFrame ??= requestAnimationFrame(runFrame);
  else previousTime = undefined;
}

const beatMs = 60_000;
/** In a hidden page, listeners are called only every five minutes. */
const beatsWhileHidden = 5;

const listeners = new Set<{ hear: () => void; every: number }>();
let timer: ReturnType<typeof setInterval> | undefined;
let beats = 0;

function beat(): void {
  beats += 1;
  if (!navigator.onLine) return;
  for (const { hear, every } of listeners)
    if (beats % (document.hidden ? beatsWhileHidden : every) === 0) hear();
}

/**
 * Calls the listener every `every` minutes while the device is online. All listeners share one timer, so that a phone's
 * radio wakes up only once.
 */
export function everyMinute(hear: () => void, every = 1): () => void {
  const listener = { hear, every };
  listeners.add(listener);
  timer ??= setInterval(beat, beatMs);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

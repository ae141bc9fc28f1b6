const beatMs = 60_000;
/** A page that nobody sees hears only some of the beats. */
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
 * Calls back once a minute while there is a network, or only at `every` third beat. All who listen hear the same beats:
 * what they ask wakes the line once. Returns what ends it.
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

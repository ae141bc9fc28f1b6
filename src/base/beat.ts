const beatMs = 60_000;
/** A page that nobody sees hears only some of the beats. */
const beatsWhileHidden = 5;

const listeners = new Set<{ hear: () => void }>();
let timer: ReturnType<typeof setInterval> | undefined;
let beats = 0;

function beat(): void {
  beats += 1;
  if (!navigator.onLine || (document.hidden && beats % beatsWhileHidden !== 0)) return;
  for (const { hear } of listeners) hear();
}

/**
 * Calls back once a minute while there is a network. All who listen hear it at the same moment: what they ask wakes the
 * line once. Returns what ends it.
 */
export function onBeat(hear: () => void): () => void {
  const listener = { hear };
  listeners.add(listener);
  timer ??= setInterval(beat, beatMs);
  return () => {
    listeners.delete(listener);
    if (listeners.size > 0) return;
    clearInterval(timer);
    timer = undefined;
  };
}

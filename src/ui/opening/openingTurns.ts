import { isWindowOpen } from '#ui/environment/isWindowOpen.ts';
import { takesTyping } from '#ui/environment/takesTyping.ts';

/** In milliseconds: so long after a key or a press somebody counts as in the middle of something. */
const pause = 1500;
const lookAgainAfter = 300;

let lastTouch = -Infinity;
for (const type of ['keydown', 'pointerdown', 'input'])
  document.addEventListener(type, () => (lastTouch = performance.now()), { capture: true });

/** Whether somebody writes: in a text that has begun, a window that opens would swallow the rest of the sentence. */
function isWriting(): boolean {
  const field = document.activeElement;
  if (!takesTyping(field)) return false;
  const text = 'value' in field ? String(field.value) : field.textContent;
  return text.trim() !== '';
}

const isInTheMiddle = (): boolean =>
  performance.now() - lastTouch < pause || isWriting() || isWindowOpen();

/** Those who want to open a window, the one that has its turn first. */
const waiting: { open: () => void; hasTurn: boolean }[] = [];
let looking: ReturnType<typeof setTimeout> | undefined;

function giveTurn(): void {
  clearTimeout(looking);
  const [next] = waiting;
  if (!next || next.hasTurn) return;
  if (isInTheMiddle()) looking = setTimeout(giveTurn, lookAgainAfter);
  else {
    next.hasTurn = true;
    next.open();
  }
}

/**
 * Whatever opens by itself asks here first: one at a time, and never while the user writes, talks to another window or
 * has just pressed something. Gives the end of the turn, or of the wait for it.
 */
export function waitToOpen(open: () => void): () => void {
  const turn = { open, hasTurn: false };
  waiting.push(turn);
  giveTurn();
  return () => {
    waiting.splice(waiting.indexOf(turn), 1);
    giveTurn();
  };
}

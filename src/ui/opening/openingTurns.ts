import { isWindowOpen } from '#ui/environment/isWindowOpen.ts';
import { takesTyping } from '#ui/environment/takesTyping.ts';

/** In milliseconds: so long after a key or a press somebody counts as in the middle of something. */
const pause = 1500;
const lookAgainAfter = 300;

let lastTouch = -Infinity;
/** What had the focus then. A page also opens with the focus in a text that was kept, and nobody is writing there yet. */
let touched: Element | null = null;
/** Whoever writes with an input method may take long to choose among its words, and would lose them with the focus. */
let isMidWord = false;
for (const type of ['keydown', 'pointerdown', 'click', 'input', 'compositionend']) {
  const note = (event: Event) => {
    lastTouch = performance.now();
    touched = document.activeElement;
    isMidWord = 'isComposing' in event && event.isComposing === true;
  };
  document.addEventListener(type, note, { capture: true });
}

/** Whether somebody writes: in a text that has begun, a window that opens would swallow the rest of the sentence. */
function isWriting(): boolean {
  const field = document.activeElement;
  if (field !== touched || !takesTyping(field)) return false;
  const text = 'value' in field ? String(field.value) : field.textContent;
  return text.trim() !== '';
}

interface Turn {
  open: () => void;
  /** What it says can't wait for the end of a text: a pause in the writing is enough. */
  urgent: boolean;
  hasTurn: boolean;
}

const isPausing = (): boolean => performance.now() - lastTouch >= pause && !isMidWord;

const mayOpen = ({ urgent }: Turn): boolean =>
  isPausing() && (urgent || !isWriting()) && !isWindowOpen();

/** Those who want to open a window, in the order in which they came. */
const waiting: Turn[] = [];
let looking: ReturnType<typeof setTimeout> | undefined;

function giveTurn(): void {
  clearTimeout(looking);
  if (waiting.length === 0 || waiting.some(({ hasTurn }) => hasTurn)) return;
  const next = waiting.find(mayOpen);
  if (next) {
    next.hasTurn = true;
    next.open();
  } else looking = setTimeout(giveTurn, lookAgainAfter);
}

/**
 * Whatever opens by itself asks here first: one at a time, and never while the user writes, talks to another window or
 * has just pressed something. Gives the end of the turn, or of the wait for it.
 */
export function waitToOpen(open: () => void, { urgent = false } = {}): () => void {
  const turn = { open, urgent, hasTurn: false };
  waiting.push(turn);
  giveTurn();
  return () => {
    waiting.splice(waiting.indexOf(turn), 1);
    giveTurn();
  };
}

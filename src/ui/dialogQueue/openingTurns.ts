import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { hasJustActed, lastTouched } from './lastTouch.ts';

const lookAgainAfterMs = 300;

/** Whether somebody writes: in a text that has begun, a window that opens would swallow the rest of the sentence. */
function isWriting(): boolean {
  const field = document.activeElement;
  // A page also opens with the focus in a text that was kept, and nobody is writing there yet.
  if (field !== lastTouched() || !isTextInput(field)) return false;
  const text = 'value' in field ? String(field.value) : field.textContent;
  return text.trim() !== '';
}

interface Turn {
  open: () => void;
  /** What it says can't wait for the end of a text: a pause in the writing is enough. */
  urgent: boolean;
  hasTurn: boolean;
}

const mayOpen = ({ urgent }: Turn): boolean =>
  !hasJustActed() && (urgent || !isWriting()) && !isDialogOpen();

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
  } else looking = setTimeout(giveTurn, lookAgainAfterMs);
}

/**
 * Whatever opens by itself asks here first: one at a time, and never while the user writes, talks to another window or
 * has just pressed something. Returns the function that ends the turn, or the wait for it.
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

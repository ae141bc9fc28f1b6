import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { hasJustActed, lastTouched } from './lastTouch.ts';

const lookAgainAfterMs = 300;

/**
 * Whether the user is in a text field. If a dialog opened now, the next keys would go to the dialog. A field that the page
 * has focused by itself doesn't count until the user types there.
 */
function isWriting(): boolean {
  const field = document.activeElement;
  return field === lastTouched() && isTextInput(field);
}

interface Turn {
  open: () => void;
  /** Lets the dialog open at a pause in typing, even if the focus is still in a text field. */
  urgent: boolean;
  hasTurn: boolean;
}

const mayOpen = ({ urgent }: Turn): boolean =>
  !hasJustActed() && (urgent || !isWriting()) && !isDialogOpen();

/** The dialogs that wait to open or are open, in the order of their requests. */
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
 * Calls `open` when a dialog may open that the user didn't ask for: not while the user is busy or another dialog is
 * open. Call the returned function when the dialog closes or no longer needs to open.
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

/** Does work that opens a dialog, as soon as a dialog may open that the user didn't ask for. */
export async function inDialogTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  let leave = () => {};
  await new Promise<void>((resolve) => (leave = waitToOpen(resolve)));
  try {
    return await work();
  } finally {
    leave();
  }
}

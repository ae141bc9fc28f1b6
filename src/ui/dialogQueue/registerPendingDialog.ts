import { isComposing } from '#ui/environment/isComposing.ts';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import { loadingDialogs } from './loadingDialogs.ts';
import { hasJustActed } from './lastTouch.ts';

/** Whoever has asked for a window goes on typing: these keys were pressed for it before it was there. */
let keys: KeyboardEvent[] | undefined;
const keptKeys = /^(.|Enter|Tab|Backspace|Arrow.+)$/u;

const stopListening = () => window.removeEventListener('keydown', keepKey, { capture: true });

/** Returns the keys that were kept. */
function stopKeeping(): KeyboardEvent[] {
  const kept = keys ?? [];
  keys = undefined;
  stopListening();
  return kept;
}

function keepKey(event: KeyboardEvent): void {
  const { key, ctrlKey, altKey, metaKey, repeat } = event;
  const isShortcut = metaKey || (ctrlKey && !altKey);
  const close = key === 'Escape' && [...loadingDialogs].at(-1);
  if (isShortcut || isComposing(event) || !(close || keptKeys.test(key))) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  if (close) {
    stopKeeping();
    close();
  } else if (!repeat) keys!.push(event);
}

function pressAgain({ key, code, shiftKey }: KeyboardEvent): void {
  const target = document.activeElement ?? document.body;
  const press = { key, code, shiftKey, bubbles: true, cancelable: true };
  const isFree = target.dispatchEvent(new KeyboardEvent('keydown', press));
  if (!isFree || !isTextInput(target)) return;
  if (key === 'Backspace') document.execCommand('delete');
  else if (key.length === 1) document.execCommand('insertText', false, key);
}

/** A window takes the focus soon after it is drawn. A busy page is late with both, so that no clock tells how soon. */
const mostLooks = 50;
let release: ReturnType<typeof setTimeout> | undefined;

/** Without a window, the keys go where the focus is, unless they were typed long ago. */
function giveKeysOnceFocused(areRecent: boolean): void {
  const before = document.activeElement;
  const look = (looksLeft: number) => {
    const focused = document.activeElement;
    const hasFocus = focused !== before && focused !== document.body;
    if (hasFocus || looksLeft === 0) {
      const kept = stopKeeping();
      if (hasFocus || areRecent) kept.forEach(pressAgain);
    } else release = setTimeout(look, 10, looksLeft - 1);
  };
  look(mostLooks);
}

/**
 * In milliseconds, how long the page does without its keys. A slow network may hold a window up for longer, and a recording
 * the reload that would bring it.
 */
const patience = 5000;

/**
 * A window is wanted whose code is still loading. Returns what to call once it is drawn, or no longer wanted. With
 * `takesKeys`, what is typed meanwhile is meant for it.
 */
export function registerPendingDialog(close: () => void, takesKeys: boolean): () => void {
  loadingDialogs.add(close);
  clearTimeout(release);
  // Whoever turns to a menu has typed nothing for it, and no longer waits for the window before.
  if (!takesKeys) stopKeeping();
  // While one opens by itself, what is typed still belongs to the page.
  if (takesKeys && hasJustActed()) {
    keys ??= [];
    window.addEventListener('keydown', keepKey, { capture: true });
  }
  const end = () => {
    clearTimeout(waiting);
    const isInTime = loadingDialogs.delete(close);
    if (keys && loadingDialogs.size === 0) giveKeysOnceFocused(isInTime);
  };
  const asked = document.activeElement;
  const waiting = setTimeout(() => {
    loadingDialogs.delete(close);
    if (loadingDialogs.size > 0) return;
    stopListening();
    const focused = document.activeElement;
    // Whoever has gone to another field since was writing there. All else still waits for the window.
    if (focused !== asked && isTextInput(focused)) stopKeeping().forEach(pressAgain);
  }, patience);
  return end;
}

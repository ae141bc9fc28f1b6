/*
 * Finds the shortcut that belongs to a key press. The pressed keys are turned into text such as
 * "Mod+Alt+B", which is compared with the `keys` of the palette, the commands and nine recent
 * threads. The caller runs the result.
 */
import { useChatStore } from '#features/assistant/chat/chatStore.ts';
import { isApplePlatform } from '#features/assistant/chat/shortcuts.ts';
import { threadPath } from '#routing/threadRoute.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { threadKeys, threadsByRecency } from '../commandPalette/workItems.ts';
import { type Command, commands, openPalette } from './commands.ts';

/**
 * `when` is not included, so a command that has keys runs without that check.
 */
type Shortcut = Pick<Command, 'keys' | 'whileTyping' | 'run'>;

const recentThreads = Array.from({ length: 9 }, (_, index): Shortcut => ({
  keys: threadKeys(index),
  // The list is read at the key press, so the index refers to the current order. With too few
  // threads, nothing opens.
  run({ go }) {
    const thread = threadsByRecency(useChatStore.getState().threads)[index];
    const path = thread && threadPath(thread);
    if (path) void go(path);
  },
}));

const shortcuts: Shortcut[] = [openPalette, ...commands, ...recentThreads];

const buttonTypes = ['button', 'checkbox', 'radio', 'submit', 'reset', 'range', 'color', 'file'];

function isTextEntry(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement) return !buttonTypes.includes(target.type);
  return target.isContentEditable || target.matches('textarea, select');
}

/**
 * Returns the pressed keys in the format of `Command.keys`. Letters are read from the position of the key, so that
 * shortcuts work with every keyboard layout.
 */
function pressedKeys(event: KeyboardEvent, apple: boolean): string | undefined {
  const { code, key, altKey, shiftKey, metaKey, ctrlKey } = event;
  // Pressing Control and Command together matches nothing.
  const modified = apple ? metaKey && !ctrlKey : ctrlKey && !metaKey;
  if (!modified || isComposing(event)) return undefined;
  const name = /^(?:Key|Digit)(.)$/.exec(code)?.[1] ?? key.toUpperCase();
  // The order must be the same as in `Command.keys`, because the texts are compared exactly.
  return ['Mod', altKey && 'Alt', shiftKey && 'Shift', name].filter(Boolean).join('+');
}

/** Returns the shortcut for the pressed keys, or undefined if there is none. */
export function shortcutFor(event: KeyboardEvent, apple = isApplePlatform()): Shortcut | undefined {
  const pressed = pressedKeys(event, apple);
  // Without the check of `pressed`, undefined would match the first command that has no keys.
  const shortcut = pressed && shortcuts.find(({ keys }) => keys === pressed);
  if (!shortcut || (isTextEntry(event.target) && !shortcut.whileTyping)) return undefined;
  return shortcut;
}

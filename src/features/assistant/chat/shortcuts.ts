/** Whether the keyboard has a Command key. */
export const isApplePlatform = (device = `${navigator.platform} ${navigator.userAgent}`): boolean =>
  /Mac|iPhone|iPad|iPod/i.test(device);

const appleKeys: Record<string, string> = { Mod: '⌘', Alt: '⌥', Shift: '⇧' };

/** Formats a shortcut for this platform: "Mod+K" becomes "⌘K" or "Ctrl+K". */
export function formatShortcut(shortcut: string, apple = isApplePlatform()): string {
  const keys = shortcut.split('+');
  return apple
    ? keys.map((key) => appleKeys[key] ?? key).join('')
    : keys.map((key) => (key === 'Mod' ? 'Ctrl' : key)).join('+');
}

/** Puts the text on the clipboard; fails with "clipboard unavailable" where the browser lets nobody do it. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch {
    if (!copyBySelection(text)) throw new Error('clipboard unavailable');
  }
}

/** Puts a text on the clipboard with its looks, and without them where the browser or the other program takes words only. */
export async function copyFormattedText(plain: Promise<string>, html: Promise<string>) {
  const form = async (type: string, text: Promise<string>) => new Blob([await text], { type });
  try {
    // The clipboard opens for a moment after the click only, so it gets the texts as promises.
    const forms = { 'text/html': form('text/html', html), 'text/plain': form('text/plain', plain) };
    await navigator.clipboard.write([new ClipboardItem(forms)]);
  } catch {
    await copyText(await plain);
  }
}

function copyBySelection(text: string): boolean {
  const focused = document.activeElement;
  const area = document.createElement('textarea');
  area.value = text;
  area.readOnly = true;
  area.style.cssText = 'position: fixed; top: 0; opacity: 0';
  // An open dialog takes the focus back from anything outside it, and with it the selection.
  (focused?.closest('[role="dialog"], [role="alertdialog"]') ?? document.body).append(area);
  area.select();
  const copied = document.execCommand('copy');
  area.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return copied;
}

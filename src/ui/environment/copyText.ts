/** Copies text to the clipboard. Throws "clipboard unavailable" if the browser doesn't allow it. */
export async function copyText(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch {
    if (!copyBySelection(text)) throw new Error('clipboard unavailable');
  }
}

/**
 * Copies a text with its formatting, and also as plain text for programs that accept no HTML. If the browser can't copy
 * HTML, copies only the plain text.
 */
export async function copyFormattedText(plain: Promise<string>, html: Promise<string>) {
  const form = async (type: string, text: Promise<string>) => new Blob([await text], { type });
  try {
    // Browsers allow access to the clipboard only for a short time after a click. So pass promises, and don't wait for
    // the texts first.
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
  // Put the text area into the open dialog, if there is one, because a dialog takes the focus back from elements
  // outside.
  (focused?.closest('[role="dialog"], [role="alertdialog"]') ?? document.body).append(area);
  area.select();
  const copied = document.execCommand('copy');
  area.remove();
  if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  return copied;
}

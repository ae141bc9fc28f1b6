/*
 * Imitates an on-screen keyboard by shrinking the viewport while the input has the focus.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useRoomForKeyboard } from './softKeyboard.ts';

function Composer({ onSend }: { onSend: () => void }) {
  const bottom = useRoomForKeyboard() ? 0 : 100;
  return (
    <div style={{ position: 'fixed', bottom }}>
      <input aria-label="Message" />
      <button type="button" onClick={onSend}>
        Send
      </button>
    </div>
  );
}

test('keeps a button above the keyboard in place while the button is pressed', async () => {
  await page.viewport(400, 800);
  const send = vi.fn();
  renderElement(<Composer onSend={send} />);
  const button = page.getByRole('button', { name: 'Send' });
  const gap = () => window.innerHeight - button.element().getBoundingClientRect().bottom;
  page.getByLabelText('Message').element().focus();
  // The focus comes first, so that 800 is known as the full height. The loss of 350 pixels exceeds
  // the 150 that count as a keyboard.
  await page.viewport(400, 450);
  await expect.poll(gap).toBeLessThan(100);
  // Pressing takes the focus from the input, yet the layout must hold until the click is complete.
  await button.click();
  expect(send).toHaveBeenCalledOnce();
  await expect.poll(gap).toBeGreaterThanOrEqual(100);
});

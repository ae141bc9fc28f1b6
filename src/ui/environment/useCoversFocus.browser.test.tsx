/*
 * Renders a fixed notice over a button and checks that the notice knows when it covers the focus.
 * The second half removes the notice while the focus moves, and expects no error from its
 * listeners.
 */
import { useLayoutEffect, useRef } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useCoversFocus } from './useCoversFocus.ts';

function Notice() {
  const notice = useRef<HTMLParagraphElement>(null);
  const covers = useCoversFocus(notice);
  return (
    <p ref={notice} style={{ position: 'fixed', inset: '0 auto auto 0', margin: 0, height: 90 }}>
      {covers ? 'In the way' : 'Beside'}
    </p>
  );
}

function Page({ noticed }: { noticed: boolean }) {
  const button = useRef<HTMLButtonElement>(null);
  // Moves the focus in the same commit that removes the notice. React cleans up the layout effects
  // of removed components before it runs this one, so the notice's listener for `focusin` is
  // already gone.
  useLayoutEffect(() => {
    if (!noticed) button.current!.focus();
  }, [noticed]);
  return (
    <>
      <button ref={button}>Save</button>
      {noticed && <Notice />}
    </>
  );
}

test('detects when a notice covers the focused element, and stops listening when the notice is removed', async () => {
  // An exception in an event listener doesn't reach the test's own calls, but arrives as an
  // `error` event on the window.
  const fail = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', fail);
  onTestFinished(() => window.removeEventListener('error', fail));
  renderElement(<Page noticed />);
  await expect.element(page.getByText('Beside')).toBeVisible();
  const button = page.getByRole('button').element() as HTMLElement;
  button.focus();
  await expect.element(page.getByText('In the way')).toBeVisible();
  // Without this, the button would still have the focus, and focusing it again would fire no
  // `focusin`.
  button.blur();
  renderElement(<Page noticed={false} />);
  expect(document.activeElement).toBe(button);
  expect(fail).not.toHaveBeenCalled();
});

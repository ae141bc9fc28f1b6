/*
 * Checks both ways in which useOpenBesideConsole opens a page, with one rendered console whose
 * button shows the current path.
 */
import { MemoryRouter, useLocation } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import { useOpenBesideConsole } from './useOpenBesideConsole.ts';

function Console() {
  const { pathname } = useLocation();
  const openBeside = useOpenBesideConsole();
  return (
    <button type="button" onClick={() => openBeside('/manage')}>
      {pathname}
    </button>
  );
}

test('opens a new tab from the console, but leaves the console in a native application', async () => {
  // The stub prevents a real tab from opening and counts the calls.
  const opened = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => {
    opened.mockRestore();
    Reflect.deleteProperty(window, 'appshell');
  });
  renderElement(
    <MemoryRouter initialEntries={['/console']}>
      <Console />
    </MemoryRouter>,
  );
  const way = page.getByRole('button');
  await way.click();
  expect(opened).toHaveBeenCalledOnce();

  // The shell is installed after rendering, which works because the hook checks for it on each
  // click. The call count then stays at one.
  installDesktopShell();
  await way.click();
  await expect.element(way).toHaveTextContent('/manage');
  expect(opened).toHaveBeenCalledOnce();
});

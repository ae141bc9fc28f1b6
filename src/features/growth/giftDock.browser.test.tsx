/*
 * Checks in a browser on which pages the gift button shows and how long a dismissal lasts. The
 * test runs once for each value of `rememberDismiss` and moves between pages through links, so the
 * dock stays mounted throughout.
 */
import { renderElement } from '#base/testing/renderElement.ts';
import { Link, MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import '#ui/styles/styles.css';
import { GrowthGiftDock } from './GrowthGiftDock.tsx';

const gift = page.getByRole('button', { name: 'Growth', exact: true });
const goTo = (path: string) => page.getByRole('link', { name: path, exact: true }).click();

test.each([
  ['until the user opens another page', false],
  ['until the tab is closed', true],
])('a dismissed gift button stays hidden %s', async (_long, rememberDismiss) => {
  renderElement(
    <MemoryRouter initialEntries={['/timeline']}>
      {['/timeline', '/projects', '/growth/invite', '/chat/new'].map((path) => (
        <Link key={path} to={path}>
          {path}
        </Link>
      ))}
      <GrowthGiftDock hidden={false} rememberDismiss={rememberDismiss} />
    </MemoryRouter>,
  );
  // These two pages go without the button even though nobody has dismissed it yet.
  for (const path of ['/growth/invite', '/chat/new']) {
    await goTo(path);
    await expect.element(gift).not.toBeInTheDocument();
  }
  await goTo('/timeline');
  await page.getByRole('button', { name: 'Growth: Close' }).click();
  await expect.element(gift).not.toBeInTheDocument();
  await goTo('/projects');
  // The next page brings the button back unless the dismissal is remembered.
  await expect.poll(() => gift.elements()).toHaveLength(rememberDismiss ? 0 : 1);
  // Using the button has to make it disappear as well.
  if (!rememberDismiss) await gift.click();
  await expect.element(gift).not.toBeInTheDocument();
});

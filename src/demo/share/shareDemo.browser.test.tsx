/*
 * Opens the demo page as the mini program would, with a credited recording configured, and checks
 * the attribution, the duration and the actions on the page.
 */
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';

test('shows the source of a real recording, without links in the mini program', async () => {
  const source = 'https://corpus.example/meetings';
  vi.stubEnv('VITE_DEMO_RECORDING_SOURCE', source);
  vi.stubEnv('VITE_DEMO_RECORDING_LICENSE', 'https://licences.example/by-sa');
  // This marks the page as running in the mini program, which turns the addresses into plain text.
  window.__wxjs_environment = 'miniprogram';
  // Registered before the page is imported, so the stubs and the global are removed even if a
  // later step fails.
  onTestFinished(() => {
    vi.unstubAllEnvs();
    delete window.__wxjs_environment;
  });
  // The module reads the environment variables only once, so import it after they are set.
  const { default: ShareDemoPage } = await import('../ShareDemoPage.tsx');
  renderElement(
    <MemoryRouter>
      <ShareDemoPage />
    </MemoryRouter>,
  );

  // The source sits inside a collapsed section, so it has to be opened before the text can be
  // visible.
  await page.getByText('Sample source and license').click();
  await expect.element(page.getByText(source)).toBeVisible();
  await expect.element(page.getByRole('link', { name: source })).not.toBeInTheDocument();
  await expect.element(page.getByText('The voices are synthetic.')).not.toBeInTheDocument();
  // The credited recording lasts 2235 seconds, which is 37 minutes and 15 seconds.
  await expect.element(page.getByText('37:15')).toBeVisible();
  await expect.element(page.getByRole('link', { name: 'Recently opened' })).toBeVisible();
  await expect.element(page.getByRole('group', { name: 'Share actions' })).toBeVisible();
});

/*
 * Checks in a real browser that Retry brings a crashed page back through the router while the
 * microphone is in use. A reload would end the recording, and here the test page too.
 */
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { RouteErrorElement } from './RouteErrorElement.tsx';

test('renders a crashed page again without a reload during a recording', async () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  // A busy microphone makes the retry navigate to the same location instead of reloading.
  useMicrophoneUse.setState({ busy: true });
  let isBroken = true;
  function Page() {
    if (isBroken) throw new Error('broken');
    return <p>Here again</p>;
  }
  const route = { path: '/', element: <Page />, errorElement: <RouteErrorElement /> };
  renderElement(<RouterProvider router={createMemoryRouter([route])} />);
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  // Repaired before the click, because the retry renders the page again at once.
  isBroken = false;
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('Here again')).toBeVisible();
  useMicrophoneUse.setState({ busy: false });
  report.mockRestore();
});

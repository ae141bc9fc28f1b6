import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useMicrophoneUse } from '#features/microphone/inUse.ts';
import { RouteErrorElement } from './RouteErrorElement.tsx';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('opens a page that could not be loaded once more when the site is reachable, and then stops checking', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  let answers = false;
  const look = vi.fn(async () => {
    if (!answers) throw new TypeError('Failed to fetch');
    return new Response();
  });
  vi.spyOn(window, 'fetch').mockImplementation(async (address) =>
    address === '/' ? look() : new Response(),
  );
  const fetchPage = vi.fn(() => {
    throw new TypeError('Failed to fetch dynamically imported module');
  });
  const route = {
    path: '/',
    loader: fetchPage,
    element: <p />,
    hydrateFallbackElement: <p />,
    errorElement: <RouteErrorElement />,
  };
  renderElement(<RouterProvider router={createMemoryRouter([route])} />);
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();

  const goOn = () => vi.advanceTimersByTimeAsync(10_000);
  await expect.poll(() => goOn().then(() => look.mock.calls.length)).toBeGreaterThan(4);
  expect(fetchPage).toHaveBeenCalledTimes(1);

  answers = true;
  look.mockClear();
  await expect.poll(() => goOn().then(() => look.mock.calls.length)).toBe(2);
  await goOn();
  expect(look).toHaveBeenCalledTimes(2);
  expect(fetchPage).toHaveBeenCalledTimes(2);
});

test('renders a crashed page again without a reload during a recording', async () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  useMicrophoneUse.setState({ busy: true });
  let isBroken = true;
  function Page() {
    if (isBroken) throw new Error('broken');
    return <p>Here again</p>;
  }
  const route = { path: '/', element: <Page />, errorElement: <RouteErrorElement /> };
  renderElement(<RouterProvider router={createMemoryRouter([route])} />);
  await expect.element(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  isBroken = false;
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(page.getByText('Here again')).toBeVisible();
  useMicrophoneUse.setState({ busy: false });
  report.mockRestore();
});

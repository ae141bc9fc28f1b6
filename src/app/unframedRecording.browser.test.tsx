/*
 * Renders a plain page under `RootRouteElement` and plays the recorder by writing its states to
 * the store. The page must offer the stop button while recording, and show a notice next to its
 * own content once the recording has paused.
 */
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { RootRouteElement } from './RootRouteElement.tsx';

test('a page without the frame shows that the recording has paused, and can stop the recording', async () => {
  const stopRecording = vi.fn();
  // The stub records the click but changes no state, so the phase stays "recording" until the test
  // writes the next one.
  writeRecorder({ phase: 'recording', stopRecording });
  // The store outlives the rendered page, so its state is put back even if a check fails.
  onTestFinished(() => writeRecorder({ phase: 'idle', pauseReason: undefined }));
  const pages = [{ path: '*', element: <p>Download</p> }];
  const routes = [{ element: <RootRouteElement />, children: pages }];
  const router = createMemoryRouter(routes, { initialEntries: [appRoutes.download] });
  renderElement(
    <ToastProvider>
      <RouterProvider router={router} />
    </ToastProvider>,
  );
  await page.getByRole('button', { name: 'Stop recording' }).click();
  expect(stopRecording).toHaveBeenCalledOnce();
  writeRecorder({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  const notice = page.getByRole('listitem').filter({ hasText: 'Paused after a long silence' });
  await expect.element(notice).toBeVisible();
  // The notice must appear beside the page, not in its place.
  await expect.element(page.getByText('Download')).toBeVisible();
});

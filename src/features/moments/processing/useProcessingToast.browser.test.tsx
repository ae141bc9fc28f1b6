/*
 * Checks in a browser that a retry which brings no new summary tells the user about a recording
 * still kept on this device.
 */
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { accessTokenUserId, storeTokens } from '#transport/session/tokens.ts';
import { ToastContext } from '#ui/toast/useToast.ts';
import { keepFile } from '#features/upload/copies/keepFile.ts';
import { beginPeriod } from '#features/upload/copies/period.ts';
import { useProcessingToast } from './useProcessingToast.ts';

function Retry() {
  const showResult = useProcessingToast();
  // The work resolves to `false`, since neither a new summary nor a failure leads to the search
  // for a kept recording.
  return (
    <button type="button" onClick={() => void showResult(7, Promise.resolve(false))}>
      Retry
    </button>
  );
}

test('tells a user who retries that the recording is still being uploaded', async () => {
  storeTokens(await service.signIn());
  const ownerId = accessTokenUserId()!;
  beginPeriod(ownerId);
  const file = new File(['every second counts'], 'talk.webm', { type: 'audio/webm' });
  // The moment must be 7, as in `Retry`, or no recording is found and no toast appears.
  await keepFile({ ownerId, momentId: 7, file, durationSec: 2 });
  const show = vi.fn();
  renderElement(
    <ToastContext value={show}>
      <Retry />
    </ToastContext>,
  );
  await page.getByRole('button', { name: 'Retry' }).click();
  // Poll, because the hook loads the copy cache on demand and shows the toast some time after the
  // click.
  await expect.poll(() => show.mock.calls[0]?.[0]).toBe('The recording is still being uploaded.');
});

/*
 * Checks what useRecordingGuide() puts between the record button and the recording itself: a guide
 * until its user has completed it, and a consent dialog in the mini program. Home wires the hook
 * to plain buttons, and the record mock counts how often the recording was let through.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { installMiniProgram } from '#hosts/doubles/miniProgram.ts';
import { useRecordingGuide } from './useRecordingGuide.ts';

const record = vi.fn();

function Home({ userId }: { userId: number }) {
  const { open, complete, close, beforeFirstRecording, miniProgramConsentDialog } =
    useRecordingGuide(userId);
  return (
    <>
      <button type="button" onClick={() => beforeFirstRecording(record)}>
        Record
      </button>
      {open && (
        <>
          <button type="button" onClick={complete}>
            Go on
          </button>
          <button type="button" onClick={close}>
            Later
          </button>
        </>
      )}
      {miniProgramConsentDialog}
    </>
  );
}

const press = (name: string) => page.getByRole('button', { name }).click();

afterEach(() => {
  record.mockClear();
  Reflect.deleteProperty(window, '__wxjs_environment');
  Reflect.deleteProperty(window, 'wx');
});

test('shows the guide before the first recording of each user, and not before later ones', async () => {
  renderElement(<Home key={1} userId={1} />);
  await press('Record');
  await press('Later');
  expect(record).not.toHaveBeenCalled();
  await press('Record');
  // Completing the guide runs the action that was held back, so no further press on Record is
  // needed.
  await press('Go on');
  expect(record).toHaveBeenCalledOnce();
  await press('Record');
  expect(record).toHaveBeenCalledTimes(2);

  // 12 begins with 1, so a guide remembered for user 1 must not be found by a mere prefix.
  renderElement(<Home key={12} userId={12} />);
  await press('Record');
  await expect.element(page.getByRole('button', { name: 'Go on' })).toBeVisible();
  expect(record).toHaveBeenCalledTimes(2);
});

test('asks for consent before each recording in the mini program', async () => {
  // Marks the guide as seen before rendering, so that only the consent dialog stands before the
  // recording.
  localStorage.setItem('vorlane.recording_guide.1.web.1', '1');
  installMiniProgram();
  renderElement(<Home userId={1} />);
  await press('Record');
  await press('Cancel');
  expect(record).not.toHaveBeenCalled();
  await press('Record');
  await press('Start recording');
  expect(record).toHaveBeenCalledOnce();
});

/*
 * Checks when a recording that was requested by navigation begins. The page runs the real hook
 * inside a router whose entry carries the request, while the recorder store holds a phase set by
 * the test and a spy as its start action. Setting the phase to idle is what lets a waiting request
 * go on.
 */
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { rememberRecordingGuide } from '#features/recording/guide/guideSeen.ts';
import { appRoutes } from '#routing/paths.ts';
import { startRecordingState } from '#routing/intents.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecordHome } from './useRecordHome.ts';

function Home() {
  useRecordHome();
  return null;
}

const recordingRequest = () => ({ pathname: appRoutes.record, state: startRecordingState() });

/**
 * Removes the previous page first, so that each call is a new arrival.
 */
function open(arrival: ReturnType<typeof recordingRequest>): void {
  undraw();
  renderElement(
    <ToastProvider>
      <MemoryRouter initialEntries={[arrival]}>
        <Home />
      </MemoryRouter>
    </ToastProvider>,
  );
}

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  // With the guide already remembered for this user, it doesn't hold up the recording.
  rememberRecordingGuide(useAuthStore.getState().user!.id);
});

test('starts the requested recording after the previous one has ended', async () => {
  const startRecording = vi.fn(async () => {});
  writeRecorder({ phase: 'stopping', startRecording });
  open(recordingRequest());
  // Leaves time for a start that comes too early to show up.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(startRecording).not.toHaveBeenCalled();
  writeRecorder({ phase: 'idle' });
  await expect.poll(() => startRecording.mock.calls).toHaveLength(1);
});

test('starts no recording at Back if the user left the page before it could begin', async () => {
  const atBack = vi.fn(async () => {});
  writeRecorder({ phase: 'stopping', startRecording: atBack });
  const left = recordingRequest();
  open(left);
  undraw();
  writeRecorder({ phase: 'idle' });
  // Opens the same entry object again, with the same state, as Back would.
  open(left);
  await expect.poll(() => useMomentStore.getState().moments.length).toBeGreaterThan(0);

  const atPress = vi.fn(async () => {});
  writeRecorder({ startRecording: atPress });
  // A new request does start, which shows that the page can record by now and that the old request
  // was really dropped.
  open(recordingRequest());
  await expect.poll(() => atPress.mock.calls).toHaveLength(1);
  expect(atBack).not.toHaveBeenCalled();
});

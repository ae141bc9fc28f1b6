import { MemoryRouter } from 'react-router';
import { expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { writeRecorder } from '#features/recorder/recorderStore.ts';
import { rememberRecordingGuide } from '#features/recording/guide/guideSeen.ts';
import { appRoutes } from '#routing/paths.ts';
import { startRecordingState } from '#routing/intents.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useRecordHome } from './useRecordHome.ts';

function Home() {
  useRecordHome();
  return null;
}

test('who wants to record while the last recording still ends does so after it', async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
  rememberRecordingGuide(useAuthStore.getState().user!.id);
  const startRecording = vi.fn(async () => {});
  writeRecorder({ phase: 'stopping', startRecording });
  const arrival = { pathname: appRoutes.record, state: startRecordingState() };
  renderElement(
    <ToastProvider>
      <MemoryRouter initialEntries={[arrival]}>
        <Home />
      </MemoryRouter>
    </ToastProvider>,
  );
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(startRecording).not.toHaveBeenCalled();
  writeRecorder({ phase: 'idle' });
  await expect.poll(() => startRecording.mock.calls).toHaveLength(1);
});

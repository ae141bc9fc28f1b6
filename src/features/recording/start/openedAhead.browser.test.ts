/*
 * Checks how a start deals with the microphone and the transcription connection, which it opens
 * before it knows that the recording can begin. The tests drive the real recorder store against
 * the test service, and replace or watch `getUserMedia` to refuse, count or inspect the
 * microphone. Two tests also note the page's sockets, so that they can tell a reused connection
 * from a second one and see whether it is closed.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { registerRecorderActions } from '#features/recorderState/actions.ts';
import { t } from '#i18n/texts.ts';
import { recorderActions } from '../recorderActions.ts';

registerRecorderActions(async () => recorderActions);

const recorder = useRecorderStore.getState;

/**
 * Returns a list of the connections that the page opens for live transcription. The service's own list is no use here,
 * because a busy service may add connections of an earlier test late.
 */
function noteConnections(): WebSocket[] {
  // The caller gets this same array and reads it later, while the constructor below still adds to
  // it.
  const opened: WebSocket[] = [];
  class NotedSocket extends WebSocket {
    constructor(...address: ConstructorParameters<typeof WebSocket>) {
      super(...address);
      if (this.url.includes('/ws/realtime/transcribe')) opened.push(this);
    }
  }
  // Call this before the start, because sockets that were opened earlier are not noted.
  vi.stubGlobal('WebSocket', NotedSocket);
  onTestFinished(() => void vi.unstubAllGlobals());
  return opened;
}

beforeEach(async () => {
  await service.reset();
  await useAuthStore.getState().signIn({ email: 'sam@example.com', password: 'sample-pass-1' });
});
afterEach(() => vi.restoreAllMocks());

test('reports a failed start even if the page has already removed the error', async () => {
  // Clears the error as soon as it appears in the store, so a report that read the error from
  // there later would find nothing.
  const stop = useRecorderStore.subscribe(({ error, clearError }) => {
    if (error) clearError();
  });
  onTestFinished(stop);
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(
    new DOMException('', 'NotAllowedError'),
  );
  await recorder().startRecording();
  const reports = async () =>
    (await service.requests())
      .filter(({ call }) => call === 'POST /client-errors')
      .map(({ body }) => (body as { message: string }).message);
  await expect.poll(reports).toContain('[recording-start] failed');
});

// This test must come before any recording. While an earlier one could be continued, no connection is opened in
// advance.
test('closes the connection if the microphone is refused', async () => {
  const opened = noteConnections();
  // The refusal waits until a connection has been noted. Otherwise it could come first, and there
  // would be nothing to close.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async () => {
    await expect.poll(() => opened).toHaveLength(1);
    throw new DOMException('', 'NotAllowedError');
  });
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'idle', error: t('errors.micDenied') });
  await expect.poll(() => opened.map(({ readyState }) => readyState)).toEqual([WebSocket.CLOSED]);
});

test('uses the microphone and the connection that were opened in advance', async () => {
  const opened = noteConnections();
  const opening = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  await recorder().startRecording();
  expect(recorder()).toMatchObject({ phase: 'recording', error: undefined });
  // One call and one socket show that the start took over what was already open. Opening its own
  // would give two.
  expect(opening).toHaveBeenCalledOnce();
  expect(opened).toHaveLength(1);
  recorder().stopRecording();
  await expect.poll(recorder).toMatchObject({ phase: 'idle', saving: false });
});

test('closes the microphone at once if the user cancels a start that waits for the service', async () => {
  const opening = vi.spyOn(navigator.mediaDevices, 'getUserMedia');
  // The held answer stops the start at a point where the microphone is already open.
  await service.hold('GET /realtime/recordings:capabilities');
  const start = recorder().startRecording();
  await expect.poll(() => recorder().resumeStage).toBeDefined();
  const [track] = (await opening.mock.results[0]!.value).getTracks();
  recorder().stopRecording();
  // Nothing is awaited after `stopRecording`, so the start is still waiting for the service here.
  // If the microphone were closed only when the start ends, its track would still be 'live'.
  expect([recorder().phase, track.readyState]).toEqual(['starting', 'ended']);
  await service.release();
  await start;
  expect(recorder()).toMatchObject({ phase: 'idle', error: undefined });
});

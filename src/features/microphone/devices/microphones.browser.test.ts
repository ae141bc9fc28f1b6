/*
 * Runs the microphone functions against the browser's real media devices and checks which streams
 * stay open. `noteOpened` replaces `getUserMedia` with a wrapper that can fail first and otherwise
 * records the real stream in `openedStreams`, from which `openTracks` finds the tracks that are
 * still live. The tests also share the selection store and the microphone opened in advance, so
 * `afterEach` stops the streams and resets the store. Tests that open a stream without the wrapper
 * add it to `openedStreams` themselves.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { t } from '#i18n/texts.ts';
import { probeMicrophoneAccess } from './browserPermission.ts';
import { chooseMicrophone } from './chooseMicrophone.ts';
import { listMicrophones, stopStreamTracks } from './devices.ts';
import { listLabelledMicrophones } from './labelledMicrophones.ts';
import { closeMicrophoneAhead, expectMicrophone, openMicrophoneAhead } from './openAhead.ts';
import { openSelectedMicrophone } from './openSelected.ts';
import { openMicrophoneStream } from './openStream.ts';
import {
  type MicrophonePrompt,
  readSavedMicrophone,
  saveMicrophoneSelection,
  useMicrophoneSelectionStore,
} from './selection.ts';
import { watchMicrophoneDevice } from './watchDevice.ts';

const openedStreams: MediaStream[] = [];
/**
 * Bound before a test replaces the method, so that the wrapper calls the browser's own function
 * and not itself.
 */
const openInBrowser = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);

/** Makes the next calls fail with these errors. Later calls open a real microphone and remember its stream. */
function noteOpened(...failures: string[]) {
  return vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (wanted) => {
    // Each call uses up one failure. With one failure given, the first `getUserMedia` call rejects
    // and the second, such as the retry with the default microphone, opens a real stream.
    const failure = failures.shift();
    if (failure) throw new DOMException('', failure);
    const stream = await openInBrowser(wanted);
    openedStreams.push(stream);
    return stream;
  });
}

/**
 * A function and not a value, so that `expect.poll` can evaluate it again until late streams are
 * closed. A stopped track is "ended" and drops out.
 */
const openTracks = () =>
  openedStreams
    .flatMap((stream) => stream.getTracks())
    .filter((track) => track.readyState === 'live');

const waitForPrompt = async (): Promise<MicrophonePrompt> => {
  await expect.poll(() => useMicrophoneSelectionStore.getState().prompt).toBeDefined();
  return useMicrophoneSelectionStore.getState().prompt!;
};

afterEach(() => {
  // `splice(0)` also empties the array, because the next test may count the opened streams from
  // zero.
  openedStreams.splice(0).forEach(stopStreamTracks);
  vi.restoreAllMocks();
  vi.useRealTimers();
  // Cancels a prompt that a failed test has left open. The reset keeps the selected microphone, so
  // the next line clears it in the store.
  resetSession();
  useMicrophoneSelectionStore.setState({ selected: undefined });
});

test('lists the microphones by name, and closes the one that was opened for this', async () => {
  noteOpened();
  const microphones = await listLabelledMicrophones();
  expect(microphones.length).toBeGreaterThan(0);
  expect(microphones.every(({ label }) => label !== '')).toBe(true);
  expect(openTracks()).toEqual([]);
});

test('closes a stream that opens after the user has cancelled', async () => {
  noteOpened();
  const giveUp = new AbortController();
  const opening = openMicrophoneStream('default', giveUp.signal);
  // Aborts while `getUserMedia` is still pending. The promise rejects at once, but the browser's
  // request goes on and delivers its stream later.
  giveUp.abort();
  await expect(opening).rejects.toThrow('Microphone selection cancelled');
  // Waits for the late stream first. Without this, the next check would pass before any stream had
  // been opened.
  await expect.poll(() => openedStreams).toHaveLength(1);
  await expect.poll(openTracks).toEqual([]);
});

test('opens a microphone in advance only once, and closes it if it is not needed', async () => {
  const opening = noteOpened();
  // Needs no `await`: the request is stored before the function first waits, so
  // `openSelectedMicrophone` finds it and takes over its stream.
  openMicrophoneAhead();
  const { stream } = await openSelectedMicrophone();
  expect(opening).toHaveBeenCalledOnce();
  stopStreamTracks(stream);

  openMicrophoneAhead();
  closeMicrophoneAhead();
  // The second stream is the one opened in advance. It may arrive only after the abort, so the
  // test waits for it before it looks for live tracks.
  await expect.poll(() => openedStreams).toHaveLength(2);
  await expect.poll(openTracks).toEqual([]);
});

test('opens the chosen microphone, or the default one if that fails', async () => {
  // Takes the second entry, because the retry with the default microphone happens only for a
  // chosen id other than "default".
  const [, microphone] = await listLabelledMicrophones();
  saveMicrophoneSelection(microphone!);
  noteOpened();
  expect((await openSelectedMicrophone()).device).toEqual(microphone);

  // The chosen microphone fails once, then the retry with "default" gets a real stream. The test
  // checks only that the stream is active, since the device in use depends on the system.
  noteOpened('NotReadableError');
  const { stream } = await openSelectedMicrophone();
  expect(stream.active).toBe(true);

  noteOpened('OverconstrainedError');
  await expectMicrophone();
  // The stream opened in advance is stored under the chosen id, even though the default microphone
  // was opened. If it stayed, the next `openSelectedMicrophone` would take it and never meet the
  // `NotAllowedError`.
  closeMicrophoneAhead();
  // The choice is kept, because the microphone may be back for the next recording.
  expect(readSavedMicrophone()).toEqual(microphone);

  // A refused permission isn't one of the device failures, so there is no second attempt with the
  // default microphone and the error reaches the caller.
  noteOpened('NotAllowedError');
  await expect(openSelectedMicrophone()).rejects.toMatchObject({ name: 'NotAllowedError' });
});

test('opens the chosen microphone while the browser hides the ids of all microphones', async () => {
  const [, microphone] = await listLabelledMicrophones();
  saveMicrophoneSelection(microphone!);
  noteOpened();
  // Browsers list such an entry without id and label until the page may use the microphone. The
  // saved choice must still be opened by its id and not be treated as missing.
  const hidden = { kind: 'audioinput', deviceId: '', label: '' } as MediaDeviceInfo;
  vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue([hidden]);
  expect((await openSelectedMicrophone()).device).toEqual(microphone);
});

test('lets the user choose one of the listed microphones, but opens only one dialog at a time', async () => {
  const choice = chooseMicrophone(undefined, true);
  const { devices, suggestedId, missing, accept } = await waitForPrompt();
  expect([devices[0]!.deviceId, suggestedId, missing]).toEqual(['default', 'default', false]);
  // The first prompt is still open, so a second call is rejected and doesn't replace it.
  await expect(chooseMicrophone()).rejects.toThrow();

  // The id is listed but the label differs, so `accept` ignores the device and the prompt stays
  // open. Only the unchanged entry ends it.
  accept({ ...devices[1]!, label: 'Another' });
  expect(useMicrophoneSelectionStore.getState().prompt).toBeDefined();
  accept(devices[1]!);
  expect(await choice).toEqual(devices[1]);
  expect(readSavedMicrophone()).toEqual(devices[1]);

  const abort = new AbortController();
  const cancelled = chooseMicrophone(abort.signal, true);
  await waitForPrompt();
  // Aborting the signal has to remove the prompt from the store as well as reject the promise.
  abort.abort();
  await expect(cancelled).rejects.toMatchObject({ name: 'AbortError' });
  expect(useMicrophoneSelectionStore.getState().prompt).toBeUndefined();
});

test('reports a microphone as lost if it is replaced or unplugged, but not if it stays muted', async () => {
  const stream = await openMicrophoneStream();
  openedStreams.push(stream);
  const [track] = stream.getAudioTracks();
  const device = { deviceId: track!.getSettings().deviceId!, label: track!.label };
  // Timers are faked only now, after the real microphone has been opened.
  vi.useFakeTimers();
  const lost = vi.fn();
  const onMuted = vi.fn();

  watchMicrophoneDevice(stream, device, { onLost: lost, onMuted });
  track!.dispatchEvent(new Event('mute'));
  // The sound returns after 1900 ms, before the silence is reported. The further 2000 ms show that
  // the pending report was dropped, not just delayed.
  await vi.advanceTimersByTimeAsync(1900);
  track!.dispatchEvent(new Event('unmute'));
  await vi.advanceTimersByTimeAsync(2000);
  expect(onMuted).not.toHaveBeenCalled();
  track!.dispatchEvent(new Event('mute'));
  // A whole minute of silence gives a single report and doesn't count as a loss. The following
  // "unmute" is reported at once, because the silence had been reported.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onMuted.mock.calls).toEqual([[true]]);
  track!.dispatchEvent(new Event('unmute'));
  expect(onMuted.mock.lastCall).toEqual([false]);
  expect(lost).not.toHaveBeenCalled();
  track!.dispatchEvent(new Event('ended'));
  expect(lost).toHaveBeenCalledTimes(1);

  // The stream comes from another device than the expected "gone", which is reported without any
  // `devicechange` event.
  watchMicrophoneDevice(stream, { deviceId: 'gone', label: device.label }, { onLost: lost });
  await vi.advanceTimersByTimeAsync(0);
  expect(lost).toHaveBeenCalledTimes(2);

  // Neither watcher may report when the list becomes empty: the first has been stopped, and the
  // second watches "default", which stands for no particular device. The count therefore stays at
  // 2.
  const stop = watchMicrophoneDevice(stream, device, { onLost: lost });
  stop();
  watchMicrophoneDevice(stream, { deviceId: 'default', label: 'Default' }, { onLost: lost });
  vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue([]);
  navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(await listMicrophones()).toEqual([]);
  expect(lost).toHaveBeenCalledTimes(2);
});

test('reports a microphone as lost if it is no longer listed, but not if the list cannot be read', async () => {
  const [device] = await listMicrophones();
  const stream = await openMicrophoneStream(device!.deviceId);
  openedStreams.push(stream);
  const lost = vi.fn();
  watchMicrophoneDevice(stream, device!, { onLost: lost });
  const changeDevices = async () => {
    navigator.mediaDevices.dispatchEvent(new Event('devicechange'));
    // Lets the watcher's asynchronous reading of the device list finish before the test looks at
    // `lost`.
    await new Promise((resolve) => setTimeout(resolve));
  };
  const list = vi.spyOn(navigator.mediaDevices, 'enumerateDevices');
  // A failed reading says nothing about the microphone, so only the later, successful but empty
  // list counts as a loss.
  list.mockRejectedValueOnce(new Error('busy'));
  await changeDevices();
  expect(lost).not.toHaveBeenCalled();
  list.mockResolvedValueOnce([]);
  await changeDevices();
  expect(lost).toHaveBeenCalledOnce();
});

test('does not time out while the browser is still asking the user', async () => {
  // Fakes only the timeouts and leaves the other clocks and timers real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // A promise that never settles imitates a browser whose question stays unanswered.
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockReturnValue(new Promise(() => {}));
  const ask = vi.spyOn(navigator.permissions, 'query');
  ask.mockResolvedValue({ state: 'prompt' } as PermissionStatus);
  const onFailure = vi.fn();
  // Attached before the clock moves, so that the rejection is handled and its message recorded.
  void probeMicrophoneAccess().catch(({ message }: Error) => onFailure(message));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onFailure).not.toHaveBeenCalled();
  // Once the permission is granted, waiting is no longer the user's doing, so the probe must give
  // up within the next 20 seconds.
  ask.mockResolvedValue({ state: 'granted' } as PermissionStatus);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onFailure).toHaveBeenCalledWith(t('errors.micTimeout'));
});

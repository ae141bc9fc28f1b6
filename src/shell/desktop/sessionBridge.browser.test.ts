/*
 * Tests the desktop session bridge from both of its ends. The tests change the recorder and
 * sign-in stores or emit events of the shell, and then look at what the host double was asked to
 * do and which recorder actions were called. The recorder actions are mocks that normally change
 * no state, so a test writes the state that a real action would lead to. A new host double and
 * bridge are set up before each test, while the stores are shared and must be reset.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { emptyLiveSummary, type LiveSummaryBlock } from '#models/liveSummary/model.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { showDesktopTranscriptWindow } from '#hosts/desktop/showTranscriptWindow.ts';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import type { HostDouble } from '#hosts/doubles/plugins.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { User } from '#features/account/user/user.ts';
import { t } from '#i18n/texts.ts';
import { useRecordingUploadJobStore } from '#features/upload/desktop/uploadJobStore.ts';
import { installDesktopSessionBridge } from './sessionBridge.ts';

/**
 * The spaces around the translation show that it is trimmed. `speaker_key` takes precedence over
 * the speaker when the colour key is chosen, so the expected key is "anna".
 */
const line: LiveTranscriptSegment = {
  id: '1',
  text: 'Guten Tag',
  translations: [{ language: 'en', text: ' Good morning ' }],
  speaker: 'speaker_2',
  speaker_key: 'anna',
};
const recorder = {
  startRecording: vi.fn(),
  stopRecording: vi.fn(),
  pauseRecording: vi.fn(),
  resumeRecording: vi.fn(),
  setTranscriptLanguage: vi.fn(),
};
const navigate = vi.fn();
/**
 * Taken before any test writes to the store, so that each test can start from it and return to it.
 */
const firstState = useRecorderStore.getInitialState();
let host: HostDouble;
/**
 * Holds the bridge's route callback, so that a test can change the page without a router.
 */
let goTo: (path: string) => void;
let uninstall: () => void;

const record = writeRecorder;
/**
 * Returns the latest input that the shell got for a method, or undefined if there was none.
 */
const newest = (method: string) => host.inputsOf(method).at(-1);
/**
 * Plays the part of the floating window, whose messages arrive through the shell.
 */
const say = (message: object) => host.emit('Windows', 'message', { from: 'transcript', message });
const act = (action: unknown) => say({ type: 'transcript-action', action });
const frames = () =>
  host
    .inputsOf('Windows.post')
    .map((mail) => (mail as { message: { frame: TranscriptFrame } }).message.frame);
const isOpen = () => expect.poll(() => host.inputsOf('Windows.setBounds')).toHaveLength(1);

/** Starts a recording, and opens its floating transcript. */
async function showTranscript(state: Partial<typeof firstState> = {}): Promise<void> {
  // The recording has to be running first, because the window refuses to open for an idle
  // recorder.
  record({ phase: 'recording', segments: [line], ...state });
  expect(await showDesktopTranscriptWindow()).toBe(true);
  say({ type: 'transcript-ready' });
}

beforeAll(async () => {
  // "en" is listed twice on purpose. A later test expects the languages without duplicates.
  const body = {
    transcriptTranslationSupported: true,
    supportedOutputLanguages: ['en', 'ja', 'en'],
  };
  await service.script('GET /summary/capabilities', { status: 200, body });
});
beforeEach(() => {
  host = installDesktopShell({ os: 'linux' });
  vi.clearAllMocks();
  // The mocks replace the store's actions before the bridge is installed, so no real recording
  // starts.
  record({ ...firstState, ...recorder });
  uninstall = installDesktopSessionBridge({
    navigate,
    subscribeRoute(callback) {
      goTo = callback;
      // The bridge learns the current page as soon as it subscribes.
      callback('/');
      return () => undefined;
    },
  });
});
afterEach(() => {
  record(firstState);
  uninstall();
});

test('reports to the shell whether a user is signed in, and loads the waiting recordings once for each sign-in', () => {
  const hydrate = vi.fn(async () => {});
  useRecordingUploadJobStore.setState({ hydrate });
  const trayShown = () => (newest('SystemShell.setTray') as { visible: boolean }).visible;
  expect(trayShown()).toBe(false);
  // The tray depends on `authed` alone, but the recordings can't be loaded until the id of the
  // user is known.
  useAuthStore.setState({ authed: true });
  expect(trayShown()).toBe(true);
  const user = { id: 7 } as User;
  useAuthStore.setState({ user });
  // This is a new object with the same id. Since ids are compared, the recordings are not loaded
  // again.
  useAuthStore.setState({ user: { ...user } });
  expect(hydrate.mock.calls).toEqual([['7']]);
  // Signing out forgets the loaded id, so the same user counts as new at the next sign-in.
  useAuthStore.setState({ authed: false, user: null });
  expect(trayShown()).toBe(false);
  useAuthStore.setState({ authed: true, user });
  expect(hydrate).toHaveBeenCalledTimes(2);
  useAuthStore.setState({ authed: false, user: null });
});

test('if the drive with the waiting recordings was disconnected, loads them when the user returns', async () => {
  const hydrate = vi.fn(async () => {}).mockRejectedValueOnce(new Error('ENOENT: /Volumes/Talks'));
  useRecordingUploadJobStore.setState({ hydrate });
  useAuthStore.setState({ authed: true, user: { id: 7 } as User });
  const comeBack = () => window.dispatchEvent(new Event('focus'));
  // The failed load is forgotten asynchronously, so a focus event that comes too early does
  // nothing. Polling therefore repeats the event. `dispatchEvent` returns true here, so the
  // expression yields the calls.
  await expect.poll(() => comeBack() && hydrate.mock.calls).toHaveLength(2);
  // The second load succeeded and its id is remembered, so another focus event must not start a
  // third.
  comeBack();
  expect(hydrate).toHaveBeenCalledTimes(2);
  useAuthStore.setState({ authed: false, user: null });
});

test('a session that is being restored counts as signed in, and if that fails, a hidden window is shown', () => {
  const hide = () => (newest('SystemShell.setHideBehavior') as { intercept: boolean }).intercept;
  useAuthStore.setState({ bootstrapping: true });
  expect(hide()).toBe(true);
  // `authed` is set before `bootstrapping` is cleared. In the opposite order, the user would
  // briefly count as signed out.
  useAuthStore.setState({ authed: true });
  useAuthStore.setState({ bootstrapping: false });
  expect(hide()).toBe(true);
  useAuthStore.setState({ authed: false });
  expect(hide()).toBe(false);
  // The user is signed out now, but the page was visible, so there was no window to bring back.
  expect(host.inputsOf('SystemShell.mainWindow')).toEqual([]);

  useAuthStore.setState({ bootstrapping: true });
  // The window is shown only if the page is hidden at the moment when the state changes from
  // signed in to signed out.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  useAuthStore.setState({ bootstrapping: false });
  expect(host.inputsOf('SystemShell.mainWindow')).toEqual([{ action: 'show' }]);
  hidden.mockRestore();
});

test('starts and ends a recording from the tray', async () => {
  host.emit('SystemShell', 'trayItem', { id: 'start-recording' });
  await expect.poll(() => recorder.startRecording).toHaveBeenCalledOnce();
  expect(navigate).toHaveBeenCalledWith('/');
  host.emit('SystemShell', 'trayItem', { id: 'finish-recording' });
  await expect.poll(() => recorder.stopRecording).toHaveBeenCalledOnce();

  // While the last recording is still stopping, a new start has to wait. The page opens at once,
  // which gives the second `navigate`, but `startRecording` is called only when the recorder is
  // idle.
  record({ phase: 'stopping' });
  host.emit('SystemShell', 'trayItem', { id: 'start-recording' });
  await expect.poll(() => navigate).toHaveBeenCalledTimes(2);
  expect(recorder.startRecording).toHaveBeenCalledOnce();
  record({ phase: 'idle' });
  await expect.poll(() => recorder.startRecording).toHaveBeenCalledTimes(2);
});

test('quits only after the recording has been stopped and saved', async () => {
  // The mock changes the state during the call, which runs the check for the quit again. The phase
  // is idle by then, so the recording isn't stopped twice, but `saving` keeps the recorder busy.
  recorder.stopRecording.mockImplementation(() => record({ phase: 'idle', saving: true }));
  record({ phase: 'recording' });
  expect(newest('SystemShell.preventQuit')).toMatchObject({ waitMs: 8000 });
  host.emit('SystemShell', 'prepareQuit');
  expect(recorder.stopRecording).toHaveBeenCalledOnce();
  // Gives pending promise callbacks a chance to run, to show that the guard isn't released too
  // early.
  await Promise.resolve();
  expect(newest('SystemShell.preventQuit')).toMatchObject({ waitMs: 8000 });
  // The guard follows the store synchronously, so no polling is needed here.
  record({ saving: false });
  expect(newest('SystemShell.preventQuit')).toEqual({ reason: null });
});

test('quits if only the upload is late, and after a cancelled quit, the next recording is not stopped', async () => {
  // Only these two timers are faked, because the wait for the recording uses them.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const quit = async () => {
    host.emit('SystemShell', 'prepareQuit');
    // 7000 ms is past the 6000 ms that the bridge waits, but before the 8000 ms of the shell.
    await vi.advanceTimersByTimeAsync(7000);
  };
  // The sound is not yet stored on this device, so the guard must stay when the wait runs out.
  record({ saving: true, localCommitPending: true });
  await quit();
  expect(newest('SystemShell.preventQuit')).toMatchObject({ waitMs: 8000 });
  // The wait has ended and unsubscribed, so it no longer reacts to a recording that starts now.
  record({ phase: 'recording' });
  expect(recorder.stopRecording).not.toHaveBeenCalled();

  // `saving` is still true, so the wait runs out again. This time the sound is stored locally, and
  // the shell is told that it can quit.
  record({ phase: 'idle', localCommitPending: false });
  await quit();
  expect(newest('SystemShell.preventQuit')).toEqual({ reason: null });
});

test('sends the recording to the floating transcript, but no frame if only the clock has changed', async () => {
  await showTranscript({ elapsed: 5, transcribeStatus: 'live' });
  expect(frames().at(-1)).toMatchObject({
    phase: 'recording',
    connectionState: 'connected',
    elapsed: 5,
    lines: [{ text: 'Guten Tag', speaker: t('recorder.speakerN', { id: 2 }) }],
    speakerToneKeys: ['anna'],
    summaryLanguage: document.documentElement.lang,
  });
  const languages = () => frames().at(-1)?.transcriptLanguages;
  // The languages come from the service, so they arrive later than the first frame.
  await expect.poll(languages).toEqual(['en', 'ja']);

  const count = frames().length;
  // A change of `elapsed` alone sends nothing. Frames carry the time at which `elapsed` was read.
  record({ elapsed: 6 });
  expect(frames()).toHaveLength(count);
  record({ phase: 'paused', pauseReason: RecordingPauseReason.SILENCE });
  expect(frames().at(-1)).toMatchObject({
    pauseStatus: t('microphone.silencePaused'),
    pauseLabel: t('microphone.continueRecording'),
  });
  // An error takes precedence over the reason for the pause.
  record({ error: 'Another application has the microphone' });
  expect(frames().at(-1)?.pauseStatus).toBe('Another application has the microphone');
  // The connection is still live, but a warning about the sound overrides it in the frame.
  record({ phase: 'recording', pauseReason: undefined, error: undefined, isMuted: true });
  expect(frames().at(-1)).toMatchObject({
    connectionState: 'disconnected',
    connectionLabel: t('microphone.muted'),
  });
  // This attribute is not part of a store, so the new frame comes with a delay.
  document.documentElement.dataset.appearance = 'dark';
  await expect.poll(() => frames().at(-1)?.summaryAppearance).toBe('dark');

  // The end of the recording closes the window, and it can't be opened again until the next one.
  record({ phase: 'idle' });
  expect(newest('Windows.close')).toEqual({ id: 'transcript' });
  expect(await showDesktopTranscriptWindow()).toBe(false);
});

test('sends points of the summary with their kind, so that the window can mark decisions', async () => {
  const decision: LiveSummaryBlock = {
    block_id: '1',
    block_type: 'point',
    kind: 'decision',
    markdown: 'Plant the orchard',
    segment_ids: [],
  };
  await showTranscript({ liveSummary: { ...emptyLiveSummary, blocks: [decision] } });
  expect(frames().at(-1)?.summaryBlocks).toEqual([decision]);
});

test('in another language, shows only translated lines, but counts all of them', async () => {
  // Without a translation, the text of this line is empty, so it is left out of `lines`.
  // `lineCount` is taken from the segments and stays 2.
  const untranslated = { ...line, id: '2', translations: [] };
  await showTranscript({ segments: [line, untranslated], transcriptLanguage: 'en' });
  expect(frames().at(-1)).toMatchObject({
    lines: [{ text: 'Good morning', originalText: 'Guten Tag' }],
    lineCount: 2,
  });
});

test.each([
  ['opens another page', () => goTo('/timeline')],
  ['switches to another application', () => host.emit('Windows', 'appDeactivated')],
])(
  'opens the floating transcript when the user %s, unless they have dismissed it',
  async (_title, leave) => {
    // Nothing is being recorded yet, so leaving must not open the window. The count of one at the
    // end includes this step.
    leave();
    goTo('/');
    // The window already opens while the recording is starting.
    record({ phase: 'starting' });
    leave();
    await isOpen();

    act('dismiss');
    goTo('/');
    leave();
    // Opening is asynchronous, so pending work gets a turn before the test checks that nothing was
    // opened.
    await new Promise((resolve) => setTimeout(resolve));
    expect(host.inputsOf('Windows.open')).toHaveLength(1);
    // Dismissing stops the window from opening by itself, but an explicit request still works.
    expect(await showDesktopTranscriptWindow()).toBe(true);
  },
);

test('opens the floating transcript whenever the main window is closed during a recording', async () => {
  const closeMainWindow = () => host.emit('SystemShell', 'mainWindowWillHide');
  // Without a recording, closing the main window opens nothing.
  closeMainWindow();
  record({ phase: 'recording' });
  closeMainWindow();
  await isOpen();
  // Unlike a change of page, closing the main window opens the transcript even after it was
  // dismissed.
  act('dismiss');
  closeMainWindow();
  await expect.poll(() => host.inputsOf('Windows.open')).toHaveLength(2);
});

test('opens a dismissed transcript again if the recording pauses by itself while the user is in another application', async () => {
  const look = vi.spyOn(document, 'hasFocus');
  onTestFinished(() => look.mockRestore());
  await showTranscript();
  act('dismiss');
  const opened = () => host.inputsOf('Windows.open');
  // Goes back to recording at the end, so that the next call is a new change to the paused phase.
  const pause = (hasFocus: boolean, pauseReason?: RecordingPauseReason) => {
    look.mockReturnValue(hasFocus);
    record({ phase: 'paused', pauseReason });
    record({ phase: 'recording', pauseReason: undefined });
  };
  // Neither pause may open the window. The first has no reason that points to an automatic pause,
  // and during the second the user is looking at the application. The single opening comes from
  // `showTranscript`.
  pause(false);
  pause(true, RecordingPauseReason.SILENCE);
  await new Promise((resolve) => setTimeout(resolve));
  expect(opened()).toHaveLength(1);
  pause(false, RecordingPauseReason.SILENCE);
  await expect.poll(opened).toHaveLength(2);
});

test('the buttons of the floating transcript control the recorder', async () => {
  await showTranscript();
  // The same action pauses or resumes, depending on the phase. The mock doesn't change the phase,
  // so the test does.
  act('pause-toggle');
  // `pausing` is true until the service has confirmed the pause.
  record({ phase: 'paused', pausing: true });
  expect(frames().at(-1)?.recordingControlBusy).toBe(false);
  act('pause-toggle');
  // While the recorder is resuming, the button is ignored, so both actions are called just once.
  record({ resuming: true });
  act('pause-toggle');
  expect(recorder.pauseRecording).toHaveBeenCalledOnce();
  expect(recorder.resumeRecording).toHaveBeenCalledOnce();
  act('mode-summary');
  expect(frames().at(-1)?.mode).toBe('summary');
  act('done');
  await expect.poll(() => recorder.stopRecording).toHaveBeenCalledOnce();
});

test('ignores a second change of the language while the first is running, and shows if that fails', async () => {
  await showTranscript();
  let fail: (failure: Error) => void = () => undefined;
  // This promise stays pending until the test calls `fail`, which keeps the first change running.
  recorder.setTranscriptLanguage.mockReturnValue(new Promise((_, reject) => (fail = reject)));
  act({ type: 'transcript-language', language: 'en' });
  act({ type: 'transcript-language', language: 'ja' });
  // The second language is dropped and not queued.
  expect(recorder.setTranscriptLanguage.mock.calls).toEqual([['en']]);
  expect(frames().at(-1)?.transcriptLanguageBusy).toBe(true);
  // The message of the error is shown as it is, and the busy state ends.
  fail(new Error('稍后再试'));
  await expect
    .poll(() => frames().at(-1))
    .toMatchObject({
      transcriptLanguageBusy: false,
      transcriptLanguageError: '稍后再试',
    });
});

/*
 * Mirrors the recorder store into the floating transcript window and turns the window's buttons
 * back into recorder calls. A store change reaches sendChanges, which compares the shown parts
 * with those last sent and lets sendFrame update or close the window. The view object holds what
 * the recorder doesn't supply, such as the mode and the language list, and changeView sends a
 * frame whenever it changes. sentParts links both directions: while it is undefined, open and
 * changeLanguage do nothing.
 */
import { isCapturing, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { soundStatus, missingSound } from '#features/recorderState/recordingStatus.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { onMainWindowWillHide } from '#hosts/desktop/lifecycle.ts';
import { provideTranscriptWindow } from '#hosts/desktop/showTranscriptWindow.ts';
import type { TranscriptWindowAction } from '#hosts/desktop/transcriptActions.ts';
import { getTranscriptWindowAdapter } from '#hosts/desktop/transcriptWindow.ts';
import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { buildTranscriptFrame, type TranscriptView } from './buildTranscriptFrame.ts';

/**
 * Returns the state that the floating transcript shows, except the clock. The floating window advances the clock by
 * itself.
 */
const shownParts = (recorder: RecorderState): unknown[] => [
  recorder.phase,
  recorder.pauseReason,
  recorder.error,
  soundStatus(recorder).labelKey,
  recorder.resuming,
  recorder.segments,
  recorder.partialSegment,
  recorder.liveSummary,
  recorder.transcribeStatus,
  recorder.transcribeReconnecting,
  recorder.transcribeAudioDropped,
  recorder.transcriptLanguage,
];

function togglePause(): void {
  const recorder = useRecorderStore.getState();
  // A press while a resume is under way is dropped, so it can't ask for a second one.
  if (!isRecording(recorder) || recorder.resuming) return;
  if (recorder.phase === 'paused') void recorder.resumeRecording();
  else recorder.pauseRecording();
}

/** Sends the state of the recording to the floating transcript, and handles its buttons. */
export function linkFloatingTranscriptFeed(
  subscribeRoute: (callback: (path: string) => void) => () => void,
): () => void {
  const transcript = getTranscriptWindowAdapter();
  if (!transcript) return () => undefined;

  let view: TranscriptView = {
    mode: 'transcript',
    transcriptLanguages: [],
    transcriptLanguageBusy: false,
    transcriptLanguageError: '',
  };
  // offerLanguages and changeLanguage may finish after the disconnect. changeView then still
  // updates view, but sends no frame.
  let isLinked = true;
  let languagesRequested = false;
  /** The state that was last sent to the floating transcript. Undefined while no recording is running. */
  let sentParts: unknown[] | undefined;

  const buildFrame = () => buildTranscriptFrame(useRecorderStore.getState(), view);

  // Parts are compared by identity, so a changed list or summary is noticed only if the store
  // holds a new object for it. Outside a recording the result is true, which lets sendFrame reach
  // its closing branch.
  const hasUnsentChange = (): boolean => {
    const recorder = useRecorderStore.getState();
    return (
      !isCapturing(recorder) ||
      shownParts(recorder).some((part, index) => part !== sentParts?.[index])
    );
  };

  /** Sends the current state, or closes the floating transcript if the recording has ended. */
  function sendFrame(): void {
    const recorder = useRecorderStore.getState();
    if (!isCapturing(recorder)) {
      // The window is closed once per recording: sentParts is cleared next, so later store changes
      // while idle skip this call.
      if (sentParts) transcript!.close();
      sentParts = undefined;
      return;
    }
    sentParts = shownParts(recorder);
    transcript!.update(buildFrame());
    if (!languagesRequested) void offerLanguages();
  }

  function changeView(change: Partial<TranscriptView>): void {
    view = { ...view, ...change };
    if (isLinked) sendFrame();
  }

  async function offerLanguages(): Promise<void> {
    // Set before the await, because each frame sent during the load would otherwise start another
    // load.
    languagesRequested = true;
    const capabilities = await loadSummaryCapabilities();
    if (capabilities?.transcript_translation_supported)
      changeView({ transcriptLanguages: [...new Set(capabilities.supported_output_languages)] });
  }

  async function changeLanguage(language: string): Promise<void> {
    // A second choice is ignored until the first has settled. Success and failure both clear the
    // busy flag.
    if (!sentParts || view.transcriptLanguageBusy) return;
    changeView({ transcriptLanguageBusy: true, transcriptLanguageError: '' });
    try {
      await useRecorderStore.getState().setTranscriptLanguage(language);
      changeView({ transcriptLanguageBusy: false });
    } catch (failure) {
      const transcriptLanguageError = errorMessage(failure);
      changeView({ transcriptLanguageBusy: false, transcriptLanguageError });
    }
  }

  function runAction(action: TranscriptWindowAction): void {
    if (typeof action === 'object') void changeLanguage(action.language);
    else if (action === 'pause-toggle') togglePause();
    else if (action === 'done') useRecorderStore.getState().stopRecording();
    else changeView({ mode: action === 'mode-summary' ? 'summary' : 'transcript' });
  }

  const open = async ({ userInitiated = false } = {}): Promise<boolean> =>
    sentParts !== undefined && transcript.open(buildFrame(), { userInitiated });
  const openBesideOthers = () => void open();

  function sendChanges(recorder: RecorderState, before: RecorderState): void {
    // This comes before the check for missing sound, because open refuses while sentParts is
    // undefined, as it still is at the first change of a new recording.
    if (hasUnsentChange()) sendFrame();
    const missing = missingSound(recorder);
    // Going from no missing sound to A counts, and so does A to B. Staying at A doesn't, so the
    // window isn't opened again on every store change.
    const hasJustLost = missing !== undefined && missing !== missingSound(before);
    // The recording has just begun to miss sound, so open the floating window even if the user has closed it.
    if (hasJustLost && !document.hasFocus()) void open({ userInitiated: true });
  }

  let path: string | undefined;
  // Calls sendFrame directly, since shownParts contains neither the appearance nor the page
  // language and hasUnsentChange would miss them.
  const appearance = new MutationObserver(sendFrame);
  appearance.observe(document.documentElement, {
    attributeFilter: ['data-skin', 'data-appearance', 'data-ui2-theme', 'lang'],
  });
  provideTranscriptWindow(() => open({ userInitiated: true }));
  // Covers a recording that already runs at link time, as the subscription reports only later
  // changes.
  sendFrame();
  const stops = [
    useRecorderStore.subscribe(sendChanges),
    transcript.onAction(runAction),
    transcript.onAppDeactivated?.(openBesideOthers),
    // Without a window, nothing would show that the recording goes on, so open this one even if the user has closed it.
    onMainWindowWillHide(() => void open({ userInitiated: true })),
    subscribeRoute((next) => {
      // The first callback comes at once, while path is undefined, so it just stores the path.
      // Afterwards, leaving the record page opens the window, and a navigation from that page to
      // itself doesn't.
      if (path === appRoutes.record && next !== path) openBesideOthers();
      path = next;
    }),
  ];
  return () => {
    isLinked = false;
    appearance.disconnect();
    provideTranscriptWindow(undefined);
    stops.forEach((stop) => stop?.());
  };
}

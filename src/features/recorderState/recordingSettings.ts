/*
 * Holds the choices that shape a recording: its source, its transcription and its summary. The
 * first state combines stored choices with fixed defaults, and the actions change it through the
 * `get` and `write` functions they are given, so this code doesn't import the store. The source
 * and the summary settings are also saved outside the recorder's state, but the transcription mode
 * and output languages are only written to that state.
 */
import { storedText } from '#base/stored.ts';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { isSystemAudioCaptureAvailable } from '#features/microphone/sources/systemAudioAvailability.ts';
import {
  loadSummaryDetailLevel,
  saveSummaryDetailLevel,
  type SummaryDetailLevel,
} from '#models/summary/detailLevel.ts';
import {
  getSummaryExecutionMode,
  setSummaryExecutionMode,
  type SummaryExecutionMode,
} from '#models/summary/summaryExecutionMode.ts';
import { realtimeOutputLanguages } from './outputLanguages.ts';
import { isCapturing, isRecordingUnderWay } from './phase.ts';
import type { RecorderState, TranscriptionModeChoice } from './state.ts';

export const storedSource = storedText('vorlane.recording-source');

/**
 * The microphone needs no check here, but 'system' and 'mixed' both depend on the capture of
 * system audio.
 */
const canCapture = (source: RecordingSource): boolean =>
  source === 'microphone' || isSystemAudioCaptureAvailable();

/**
 * Stored text can be missing, unknown or name a source that this device can't capture. Each of
 * these gives 'microphone', and the stored text stays as it is.
 */
export function readSource(): RecordingSource {
  const source = storedSource.read();
  const isKnown = source === 'system' || source === 'mixed';
  return isKnown && canCapture(source) ? source : 'microphone';
}

type RecordingSettings = Pick<
  RecorderState,
  | 'source'
  | 'transcriptionMode'
  | 'transcriptOutputLanguages'
  | 'summaryDetailLevel'
  | 'summaryExecutionMode'
>;

/** Returns what the user has chosen for recordings earlier, and the defaults of what isn't stored. */
export const firstSettings = (): RecordingSettings => ({
  source: readSource(),
  transcriptionMode: 'diarized',
  transcriptOutputLanguages: [],
  summaryDetailLevel: loadSummaryDetailLevel(),
  summaryExecutionMode: getSummaryExecutionMode(),
});

/** The actions by which the user chooses how to record. Some settings can't change during a recording. */
export const settingsActions = (
  get: () => RecorderState,
  write: (settings: Partial<RecordingSettings>) => void,
) => ({
  setSource(source: RecordingSource): void {
    // A refused source is neither stored nor shown, so storage and state keep the earlier choice.
    if (isCapturing(get()) || !canCapture(source)) return;
    storedSource.write(source);
    write({ source });
  },
  setTranscriptionMode(transcriptionMode: TranscriptionModeChoice): void {
    if (!isRecordingUnderWay(get())) write({ transcriptionMode });
  },
  setTranscriptOutputLanguages(languages: string[]): void {
    // The languages are compared after realtimeOutputLanguages has processed them, because the
    // state holds its result. The joined texts also differ if only the order differs. An equal
    // list isn't written, so subscribers don't get a new array with the same content.
    const chosen = realtimeOutputLanguages(languages);
    const { transcriptOutputLanguages: current } = get();
    const isSame = chosen.join() === current.join();
    if (!isSame && !isRecordingUnderWay(get())) write({ transcriptOutputLanguages: chosen });
  },
  // Unlike the transcription settings, both summary settings can change during a recording.
  setSummaryDetailLevel(summaryDetailLevel: SummaryDetailLevel): void {
    saveSummaryDetailLevel(summaryDetailLevel);
    write({ summaryDetailLevel });
  },
  setSummaryExecutionMode(summaryExecutionMode: SummaryExecutionMode): void {
    setSummaryExecutionMode(summaryExecutionMode);
    write({ summaryExecutionMode });
  },
});

import { speakerOfLine } from '#features/live/transcript/speakerKeys.ts';
import { pauseReasonMessageKeys } from '#features/recorderState/pauseReasons.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { soundStatus } from '#features/recorderState/recordingStatus.ts';
import type { RecorderState, TranscribeStatus } from '#features/recorderState/state.ts';
import {
  windowLiveSummaryBlocks,
  windowLiveSummaryMarkdown,
} from '#features/summary/liveView/window.ts';
import type { TranscriptFrame, TranscriptFrameLine } from '#hosts/desktop/transcriptFrame.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import type { LiveSummaryModel } from '#models/liveSummary/model.ts';
import { pickTextTranslation } from '#models/liveSummary/translations.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { rgbTokenText } from '#ui/palette/tokens.ts';

/** Returns the key for the colour of a line. All lines of a speaker have the same key. */
const speakerToneKeyOf = (segment: LiveTranscriptSegment): string =>
  segment.speaker_key || speakerOfLine(segment);

/** Converts a line for the floating transcript. If `language` is set, the text is translated. */
function toTranscriptFrameLine(
  segment: LiveTranscriptSegment,
  language: string,
): TranscriptFrameLine {
  const { speaker_identity: _identity, ...line } = segment;
  return {
    ...line,
    ...(language && {
      text: pickTextTranslation(segment.translations, language)?.trim() ?? '',
      originalText: segment.text,
    }),
    speaker: speakerOfLine(segment),
    speakerToneKey: speakerToneKeyOf(segment),
    speaker_key: segment.speaker_key || segment.speaker_id,
  };
}

const maxLines = 240;

/** What the floating transcript shows in addition to the state of the recorder. */
export type TranscriptView = Pick<
  TranscriptFrame,
  'mode' | 'transcriptLanguages' | 'transcriptLanguageBusy' | 'transcriptLanguageError'
>;

type Connection = [state: TranscriptFrame['connectionState'], label: TextKey];

const connections: Partial<Record<TranscribeStatus, Connection>> = {
  live: ['connected', 'record.statusLive'],
  reconnecting: ['reconnecting', 'record.transcribeReconnecting'],
  degraded: ['disconnected', 'record.statusDegraded'],
};

const distinct = (texts: (string | undefined)[]): string[] =>
  [...new Set(texts)].filter((text) => text !== undefined && text !== '') as string[];

/** Returns only the newest part of the summary, because the whole summary may be long. */
function summaryFields(summary: LiveSummaryModel) {
  const { markdown, markdown_identity, final, desynced, interrupted, incomplete } = summary;
  // Mentions are located by their position in the whole text, so this text must not be shortened.
  const shownMarkdown = markdown_identity ? markdown : windowLiveSummaryMarkdown(markdown);
  return {
    summaryMarkdown: summary.blocks.length > 0 ? '' : shownMarkdown,
    summaryMarkdownIdentity: markdown_identity,
    summaryBlocks: windowLiveSummaryBlocks(summary.blocks),
    summaryStatus: { final, desynced, interrupted, incomplete, progress: summary.progress },
  };
}

/** Returns the theme and the language of this window, which the floating window uses, too. */
function themeOfPage() {
  const { lang, dataset } = document.documentElement;
  return {
    summarySeed: rgbTokenText('--vl-accent'),
    summarySkin: dataset.skin ?? '',
    summaryAppearance: dataset.appearance ?? '',
    ui2Theme: dataset.ui2Theme ?? '',
    summaryLanguage: lang,
  };
}

export function buildTranscriptFrame(
  recorder: RecorderState,
  view: TranscriptView,
): TranscriptFrame {
  const { phase, resuming } = recorder;
  const paused = phase === 'paused';
  const { segments, partialSegment, transcribeStatus } = recorder;
  const language = recorder.transcriptLanguage;
  const sound = soundStatus(recorder);
  const [connectionState, connectionLabel]: Connection =
    sound.tone === 'warning'
      ? ['disconnected', sound.labelKey]
      : (connections[transcribeStatus] ?? ['connecting', 'record.statusConnecting']);
  const lines = segments.slice(-maxLines).map((line) => toTranscriptFrameLine(line, language));
  const partialLine = partialSegment && toTranscriptFrameLine(partialSegment, language);
  const pauseReason = recorder.pauseReason ?? RecordingPauseReason.USER;
  return {
    phase: isRecording(recorder) ? 'recording' : 'starting',
    paused,
    // Shows why the recording is paused, or why it could not be continued.
    pauseStatus: paused ? (recorder.error ?? t(pauseReasonMessageKeys[pauseReason])) : undefined,
    recordingControlBusy: resuming || phase === 'stopping',
    pauseLabel: t(paused ? 'microphone.continueRecording' : 'microphone.pause'),
    connectionState,
    connectionLabel: t(connectionLabel),
    elapsed: recorder.elapsed,
    elapsedUpdatedAtMs: Date.now(),
    lines: language ? lines.filter(({ text }) => text !== '') : lines,
    lineCount: segments.length,
    partialSegment: partialLine ?? null,
    interim: partialLine?.text ?? '',
    audioDropped: recorder.transcribeAudioDropped,
    speakerCount: distinct(
      segments.map(({ speaker_key, speaker_id, speaker }) => speaker_key || speaker_id || speaker),
    ).length,
    speakerToneKeys: distinct(
      [...segments, ...(partialSegment ? [partialSegment] : [])].map(speakerToneKeyOf),
    ),
    transcriptLanguage: language || undefined,
    transcriptLanguageReady: phase === 'recording' && transcribeStatus === 'live',
    ...summaryFields(recorder.liveSummary),
    ...themeOfPage(),
    ...view,
  };
}

/*
 * Changes the language of the transcript while a recording runs. In a conference, the choice is
 * just written to the recorder store. Otherwise the service must offer the language and live
 * transcription must be running, and the session is then restarted. The checks come before the
 * write, so a refused choice leaves the store as it was.
 */
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { currentTake, recordingGuard } from '#features/recorderState/currentTake.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { loadSummaryCapabilities } from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import { channel } from '../channel/channel.ts';
import { restartRealtimeSession } from '../channel/restart.ts';

/**
 * Missing capabilities count as "not offered", so this throws then, too.
 */
async function assertTranslatable(language: string): Promise<void> {
  const capabilities = await loadSummaryCapabilities();
  const isOffered =
    capabilities?.transcript_translation_supported &&
    capabilities.supported_output_languages.includes(language);
  if (!isOffered) throw new UserFacingError(t('record.transcriptTranslation.unavailable'));
}

function isTranscribing(): boolean {
  const { phase } = useRecorderStore.getState();
  const { connection, audio, capturePhase } = channel;
  const isConnected = audio.context && connection.isStarted && !connection.isConnecting;
  return phase === 'recording' && Boolean(isConnected) && capturePhase === 'capturing';
}

/** Shows the transcript in another language, or as it was spoken if `language` is empty. */
export async function setTranscriptLanguage(language: string): Promise<void> {
  const { transcriptOutputLanguages } = useRecorderStore.getState();
  if (channel.session.conference) {
    // In a conference, only the languages that its audience can choose are available.
    if (language && !transcriptOutputLanguages.includes(language))
      throw new UserFacingError(t('microphone.settingsAfterStop'));
    writeRecorder({ transcriptLanguage: language });
    return;
  }
  // Taken before the wait for the capabilities, because the recording may have changed by the time
  // they arrive. The choice is then dropped without an error.
  const isCurrent = recordingGuard();
  if (language) await assertTranslatable(language);
  if (!isCurrent() || language === useRecorderStore.getState().transcriptLanguage) return;
  // Comes after the comparison above, so choosing 'de' again while 'de' is set returns quietly
  // even for a managed recording.
  if (channel.managed) throw new UserFacingError(t('microphone.settingsAfterStop'));
  if (!isTranscribing())
    throw new UserFacingError(t('record.transcriptTranslation.waitConnection'));
  const take = currentTake();
  if (language && take) take.options.canTranslateTranscript = true;
  writeRecorder({ transcriptLanguage: language });
  restartRealtimeSession();
}

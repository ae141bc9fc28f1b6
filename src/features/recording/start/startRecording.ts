import { abortableDelay } from '#base/abortable.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import {
  closeMicrophoneAhead,
  openMicrophoneAhead,
} from '#features/microphone/devices/openAhead.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { closeSpareSocket } from '#features/realtime/channel/spareSocket.ts';
import type { StartRequest } from '#features/recorderState/actions.ts';
import { showError, showPhase } from '#features/recorderState/changes.ts';
import { forgottenAtStart } from '#features/recorderState/emptyRecorder.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { installRecorderLifecycle } from '../lifecycle/pageLifecycle.ts';
import { Take } from '../take/take.ts';
import { endFailedStart } from './failedStart.ts';
import { microphoneSoundOf } from './openInputs.ts';
import { prepareTake } from './prepareTake.ts';

const aac = 'audio/mp4;codecs=mp4a.40.2';
const opus = ['audio/webm;codecs=opus', 'audio/webm'];

/**
 * Returns the format in which to record, or undefined if the browser can't record. Every device plays AAC, but Opus is
 * better for the transcript of a conference.
 */
function captureMimeType({ isProgram }: { isProgram: boolean }): string | undefined {
  const { MediaRecorder: Recorder, navigator } = globalThis;
  if (!Recorder || !navigator.mediaDevices) return undefined;
  return (isProgram ? [...opus, aac] : [aac, ...opus]).find((type) =>
    Recorder.isTypeSupported(type),
  );
}

const attempts = 3;
/** The time between two attempts. Without it, all attempts would fail in the same short network failure. */
const retryDelayMs = 1000;

/**
 * Starts a recording. If this fails, the recorder's state contains the error. For the program stream of a conference,
 * the error is also thrown.
 */
export async function startRecording({
  askedAt = Date.now(),
  ...request
}: StartRequest = {}): Promise<void> {
  const recorder = useRecorderStore.getState();
  if (isRecordingUnderWay(recorder)) return;
  const { conferenceTarget } = recorder;
  const isProgram = request.programStream !== undefined;
  // Don't start while offline, because only the service knows whether an earlier recording should be continued.
  if (!isProgram && !conferenceTarget && !navigator.onLine) {
    recorder.clearError();
    showError(t('common.networkError'));
    return;
  }
  const source = isProgram ? 'microphone' : recorder.source;
  const mimeType = captureMimeType({ isProgram });
  if (mimeType && source === 'microphone')
    void openMicrophoneAhead(microphoneSoundOf({ ...request, source, conferenceTarget }));
  // Don't `await` anything before this line. Otherwise, a second press would start another recording.
  showPhase('starting', forgottenAtStart());
  if (!mimeType) {
    const error = t('errors.browserNoRecording');
    showPhase('ended', { error });
    if (isProgram) throw new UserFacingError(error);
    return;
  }
  installRecorderLifecycle();

  for (let attempt = 1; ; attempt += 1) {
    // The session contains the user's id even while the account is still loading.
    const ownerId = useAuthStore.getState().user?.id ?? accessTokenUserId();
    const take = new Take({ ...request, askedAt, source, mimeType, ownerId, conferenceTarget });
    try {
      if (attempt > 1) await abortableDelay(retryDelayMs, take.signal);
      take.assertGoesOn();
      await prepareTake(take);
      return;
    } catch (failure) {
      if (await endFailedStart(take, failure, attempt === attempts)) continue;
      if (isProgram) throw failure;
      return;
    } finally {
      closeMicrophoneAhead();
      closeSpareSocket();
      take.stages.report(source);
    }
  }
}

/*
 * Adds the transcript and the recording to the open moment if they were missing when it was read.
 * Each watcher gives `lookFor` a function that checks the store, requests the one missing part and
 * stores it. Looking ends with 'over', an abort or a failure that can't be retried. The promise
 * resolves in each of these cases, so it doesn't tell whether the part has come.
 */
import { abortableDelay } from '#base/abortable.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { momentsApi } from '#records/moments/api.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { isSettled } from '#records/moments/moment.ts';
import type { MomentStoreAccess } from '../store/access.ts';
import { isAudioLikeDetail } from '../store/keepFresherRecording.ts';
import { withMomentTranscript } from '#records/transcripts/withMomentTranscript.ts';
import { detailHasTranscript } from './detailHasTranscript.ts';

const { INCLUDE_NOT_APPLICABLE, INCLUDE_NOT_READY, RECORDING_UNAVAILABLE } = MomentWarningCode;

const lookEvery = 5000;
/** A recording that has not come so long after the end of the processing will not come. */
const looksAfterEnd = 6;

/** Looks for a missing part of the open moment, until `look` says that it need not be looked for any more. */
async function lookFor(
  signal: AbortSignal,
  look: () => Promise<'over' | undefined>,
): Promise<void> {
  // Turns an abort into false, so that the loop ends without throwing. The wait comes first, so
  // the first look happens five seconds after the start.
  const wait = () =>
    abortableDelay(lookEvery, signal).then(
      () => true,
      () => false,
    );
  while (await wait()) {
    try {
      if ((await look()) === 'over') return;
    } catch (failure) {
      // After a retryable failure the loop goes on, and the failed look doesn't count towards
      // `looksAfterEnd`.
      if (!isRetryableError(failure)) return;
    }
  }
}

/** Puts the transcript into the open moment as soon as the service has it. */
export function watchTranscriptArrival(
  { get, set }: MomentStoreAccess,
  momentId: number,
  signal: AbortSignal,
): Promise<void> {
  // Also false once another moment is open, which ends the watch at the next look.
  const lacksIt = (detail?: MomentDetail) =>
    detail?.moment.id === momentId &&
    !detailHasTranscript(detail) &&
    !hasWarning(detail.warnings, INCLUDE_NOT_APPLICABLE);
  // Checks again inside the update, because the open moment may have changed during the request.
  const complete = (change: (open: MomentDetail) => Partial<MomentDetail>) =>
    set(({ currentDetail: open }) =>
      open && lacksIt(open) ? { currentDetail: { ...open, ...change(open) } } : {},
    );

  return lookFor(signal, async () => {
    if (!lacksIt(get().currentDetail)) return 'over';
    const read = await withMomentTranscript(await momentsApi.getMoment(momentId, ['transcript']));
    if (signal.aborted) return 'over';
    const { transcript_text, editable_transcript, transcript_load_failed, warnings } = read;
    if (detailHasTranscript(read)) {
      const { transcript_revision, transcript_user_edited } = read.moment;
      // Takes the revision only together with the editable transcript, so that the moment never
      // gets a revision number for segments it didn't receive.
      complete(({ moment }) => ({
        transcript_text,
        editable_transcript,
        transcript_load_failed,
        warnings,
        moment: editable_transcript
          ? { ...moment, transcript_revision, transcript_user_edited }
          : moment,
      }));
      return 'over';
    }
    // Storing this warning makes `lacksIt` false, so a later watch of the same detail ends without
    // a request.
    if (hasWarning(warnings, INCLUDE_NOT_APPLICABLE)) {
      complete((open) => ({
        warnings: [...open.warnings.filter(({ code }) => code !== INCLUDE_NOT_READY), ...warnings],
      }));
      return 'over';
    }
    // A settled moment without a transcript has had its last look.
    return isSettled(read.moment) ? 'over' : undefined;
  });
}

/** Shows the recording as soon as the service has it. */
export function watchRecordingArrival(
  { get, set }: MomentStoreAccess,
  momentId: number,
  signal: AbortSignal,
): Promise<void> {
  let looks = 0;
  const lacksIt = (detail?: MomentDetail) => detail?.moment.id === momentId && !detail.recording;

  return lookFor(signal, async () => {
    const open = get().currentDetail;
    if (!open || !lacksIt(open)) return 'over';
    const read = await momentsApi.getMoment(momentId, ['recording_url']);
    if (signal.aborted) return 'over';
    const { recording, warnings } = read;
    if (recording) {
      set(({ currentDetail }) =>
        currentDetail && lacksIt(currentDetail)
          ? { currentDetail: { ...currentDetail, recording } }
          : {},
      );
      return 'over';
    }
    // Either reading is enough to show that the moment has audio.
    const isHeard = isAudioLikeDetail(open) || isAudioLikeDetail(read);
    const hasNone = hasWarning(warnings, INCLUDE_NOT_APPLICABLE) && !isHeard;
    if (hasNone || hasWarning(warnings, RECORDING_UNAVAILABLE)) return 'over';
    // Starts again from 0 if the moment is being processed again, so only looks in a row after the
    // end count.
    looks = isSettled(read.moment) ? looks + 1 : 0;
    // With audio, the sixth settled look in a row is the last, after about 30 seconds of waiting.
    // Without audio, the first settled look is enough.
    return looks > 0 && (!isHeard || looks >= looksAfterEnd) ? 'over' : undefined;
  });
}

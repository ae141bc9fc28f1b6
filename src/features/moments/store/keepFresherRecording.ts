import { isRecordingUrlExpiring } from '#models/moments/isRecordingUrlExpiring.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { hasAudio } from '#models/moments/textSource.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';

/** Whether the moment has, or should have, a recording. */
export const isAudioLikeDetail = ({ moment, sources }: MomentDetail): boolean =>
  moment.type === 'conversation' || (moment.duration_sec ?? 0) > 0 || sources.some(hasAudio);

/** Returns the reloaded moment, but keeps the URL that its player already uses, as long as the URL is valid. */
export function keepFresherRecording(next: MomentDetail, shown?: MomentDetail): MomentDetail {
  if (!shown?.recording || shown.moment.id !== next.moment.id) return next;
  const { recording } = shown;
  if (next.recording) {
    const isSame = next.recording.asset.id === recording.asset.id;
    return isSame && !isRecordingUrlExpiring(recording) ? { ...next, recording } : next;
  }
  const { RECORDING_UNAVAILABLE, INCLUDE_NOT_APPLICABLE } = MomentWarningCode;
  const hasNone =
    hasWarning(next.warnings, INCLUDE_NOT_APPLICABLE) &&
    !isAudioLikeDetail(next) &&
    !isAudioLikeDetail(shown);
  const isGone = hasNone || hasWarning(next.warnings, RECORDING_UNAVAILABLE);
  return isGone ? next : { ...next, recording };
}

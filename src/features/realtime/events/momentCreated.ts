import { isId } from '#base/isId.ts';
import { attachConferenceMoment } from '#features/recorder/conference/attachMoment.ts';
import { running } from '#features/recorder/running.ts';
import { showMoment } from '#features/recorder/changes.ts';
import { rememberMomentRequestTrace } from '#records/moments/requestTraces.ts';
import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { channel } from '../channel/channel.ts';

export function momentIdFromProto(value: bigint): number {
  const id = Number(value);
  if (isId(id)) return id;
  throw new Error(`Invalid realtime moment id: ${value}`);
}

/** Everything that is kept of the recording elsewhere learns to which moment it belongs. */
export function takeMomentCreated(id: bigint): void {
  const momentId = momentIdFromProto(id);
  const { session } = channel;
  session.momentId = momentId;
  running.capture.segmented?.setTarget({ momentId }).catch(reportUnexpectedError);
  rememberMomentRequestTrace(momentId, session.traceId);
  showMoment(momentId);
  if (session.conference) void attachConferenceMoment(momentId, session.conference.target);
  const { recordingId } = running.desktop;
  if (recordingId)
    getLocalRecordingStore()?.setManagedMoment(recordingId, momentId).catch(reportUnexpectedError);
}

/*
 * Checks the moment id from the service and hands it to the session, the current take, the request
 * traces, the recorder store and the conference.
 */
import { isId } from '#base/isId.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { rememberMomentRequestTrace } from '#models/moments/requestTraces.ts';
import { channel } from '../channel/channel.ts';

/**
 * Throws if the converted number is no valid id, before the handler has changed anything.
 */
export function momentIdFromProto(value: bigint): number {
  const id = Number(value);
  if (isId(id)) return id;
  throw new Error(`Invalid realtime moment id: ${value}`);
}

/** Assigns all data of the recording to the moment that the service has created. */
export function handleMomentCreated(id: bigint): void {
  const momentId = momentIdFromProto(id);
  const { session } = channel;
  session.momentId = momentId;
  currentTake()?.assignMoment(momentId);
  rememberMomentRequestTrace(momentId, session.traceId);
  writeRecorder({ activeMomentId: momentId });
  // Not awaited, so the handler returns before the attachment is finished.
  void attachConferenceMoment(momentId, session.conference?.target);
}

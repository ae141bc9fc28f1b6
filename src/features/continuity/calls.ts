/*
 * Sends the requests by which a page manages a recording on the service. Each function gives
 * `apiCall` the schema of its reply, and the POST requests encode their body with a matching
 * request schema. The two reads share a short timeout, while the POST requests set none here.
 * Nothing is kept between calls, so operation ids, tokens and repeated attempts are up to the
 * caller.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import { RealtimeRecordingCapabilitiesSchema } from '#schema/vorlane/recording/v1/capabilities_pb.ts';
import type { RecordingControlPhase } from '#schema/vorlane/recording/v1/control_pb.ts';
import {
  AttachRealtimeRecordingRequestSchema,
  AttachRealtimeRecordingResponseSchema,
  ControlRealtimeRecordingRequestSchema,
  ControlRealtimeRecordingResponseSchema,
  GetRealtimeRecordingResponseSchema,
  HeartbeatRealtimeRecordingRequestSchema,
  HeartbeatRealtimeRecordingResponseSchema,
  PrepareRealtimeRecordingAsrModelRequestSchema,
  PrepareRealtimeRecordingAsrModelResponseSchema,
} from '#schema/vorlane/recording/v1/service_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { isUnknownCall } from '#transport/failures/errors.ts';

/** This timeout is short, because a recording can't start before these responses. */
const timeoutMs = 10_000;

/**
 * Returns what the service supports for managed recordings. A service that doesn't know this request counts as protocol
 * version 0.
 */
export async function getRealtimeRecordingCapabilities(withSummary: boolean) {
  try {
    // The `await` keeps a rejection inside this `try`. A bare promise would leave the function
    // before the `catch` could see it.
    return await apiCall('GET', '/realtime/recordings:capabilities', {
      query: { withSummary },
      timeoutMs,
      reply: RealtimeRecordingCapabilitiesSchema,
    });
  } catch (failure) {
    // A message created without values has its numbers at 0, which is where version 0 comes from.
    if (isUnknownCall(failure)) return create(RealtimeRecordingCapabilitiesSchema);
    // Other failures, such as a timeout, must reach the caller. Otherwise a short outage would
    // look like a service without support.
    throw failure;
  }
}

/**
 * Sets no `timeoutMs`. The caller can end the request early through `signal`.
 */
export const prepareRealtimeRecordingAsrModel = (
  request: MessageInitShape<typeof PrepareRealtimeRecordingAsrModelRequestSchema>,
  signal?: AbortSignal,
) =>
  apiCall('POST', '/realtime/recordings:prepare-asr-model', {
    body: messageBody(PrepareRealtimeRecordingAsrModelRequestSchema, request),
    reply: PrepareRealtimeRecordingAsrModelResponseSchema,
    signal,
  });

/**
 * Returns the state of a recording. If `operation` names a control, the response also shows whether the service has
 * accepted that control.
 */
export const getRealtimeRecording = (
  recordingId: string,
  operation: { operationId?: string; phase?: RecordingControlPhase } = {},
  signal?: AbortSignal,
) =>
  apiCall('GET', path`/realtime/recordings/${recordingId}`, {
    query: { operationId: operation.operationId, phase: operation.phase },
    timeoutMs,
    reply: GetRealtimeRecordingResponseSchema,
    signal,
  });

/**
 * The operation id in the control is also what `getRealtimeRecording` accepts, so a caller that
 * gets no response can ask later whether the control has arrived.
 */
export const controlRealtimeRecording = (
  request: MessageInitShape<typeof ControlRealtimeRecordingRequestSchema>,
  signal?: AbortSignal,
) =>
  apiCall('POST', '/realtime/recordings:control', {
    body: messageBody(ControlRealtimeRecordingRequestSchema, request),
    reply: ControlRealtimeRecordingResponseSchema,
    signal,
  });

/**
 * The caller must keep the request until a response arrives, because a repeated attempt has to
 * send the same body.
 */
export const attachRealtimeRecording = (
  request: MessageInitShape<typeof AttachRealtimeRecordingRequestSchema>,
  signal?: AbortSignal,
) =>
  apiCall('POST', '/realtime/recordings:attach', {
    body: messageBody(AttachRealtimeRecordingRequestSchema, request),
    reply: AttachRealtimeRecordingResponseSchema,
    signal,
  });

export const heartbeatRealtimeRecording = (
  request: MessageInitShape<typeof HeartbeatRealtimeRecordingRequestSchema>,
  signal?: AbortSignal,
) =>
  apiCall('POST', '/realtime/recordings:heartbeat', {
    body: messageBody(HeartbeatRealtimeRecordingRequestSchema, request),
    reply: HeartbeatRealtimeRecordingResponseSchema,
    signal,
  });

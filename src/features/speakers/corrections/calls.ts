/*
 * Describes the HTTP requests that read the correction capabilities and that create, read and
 * retry a correction. Each hands `apiCall` a reply schema and a parser, and those that return a
 * correction share one parser, so callers get the same shape from all of them.
 */
import {
  buildCorrectMomentSpeakerRequest,
  parseMomentSpeakerCorrection,
  parseSpeakerCorrectionCapabilities,
  type SpeakerCorrectionRequest,
} from '#models/speakers/corrections.ts';
import {
  CorrectMomentSpeakerRequestSchema,
  MomentSpeakerCorrectionSchema,
  RetryMomentSpeakerCorrectionRequestSchema,
  SpeakerCorrectionCapabilitiesSchema,
} from '#schema/vorlane/voiceprint/v1/speaker_correction_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';

export const getSpeakerCorrectionCapabilities = () =>
  apiCall('GET', '/voiceprints/speaker-correction-capabilities', {
    reply: SpeakerCorrectionCapabilitiesSchema,
    read: parseSpeakerCorrectionCapabilities,
  });

/**
 * The body is built before `apiCall` runs, so a request with an invalid speaker map revision
 * throws without being sent.
 */
export const correctMomentSpeaker = (request: SpeakerCorrectionRequest) =>
  apiCall('POST', path`/moments/${request.moment_id}/speaker-corrections`, {
    body: messageBody(CorrectMomentSpeakerRequestSchema, buildCorrectMomentSpeakerRequest(request)),
    reply: MomentSpeakerCorrectionSchema,
    read: parseMomentSpeakerCorrection,
  });

export const getMomentSpeakerCorrection = (correctionId: string) =>
  apiCall('GET', path`/speaker-corrections/${correctionId}`, {
    reply: MomentSpeakerCorrectionSchema,
    read: parseMomentSpeakerCorrection,
  });

/**
 * The suffix is added outside the `path` template: the id 'c' gives
 * `/speaker-corrections/c:retry`.
 */
export const retryMomentSpeakerCorrection = (correctionId: string, key: string) =>
  apiCall('POST', `${path`/speaker-corrections/${correctionId}`}:retry`, {
    body: messageBody(RetryMomentSpeakerCorrectionRequestSchema, {
      correctionId,
      idempotency: { key },
    }),
    reply: MomentSpeakerCorrectionSchema,
    read: parseMomentSpeakerCorrection,
  });

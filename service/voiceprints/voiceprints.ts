/*
 * Lists, shows and edits the user's stored voiceprints, and gives out previews of voices. Edits
 * all pass through one function that reads the stored voiceprint, lays the changed field over it
 * and stores it again. Previews first find a stretch of sound, either by sample or by speaker, and
 * then turn it into an address for playing. Voiceprints are looked up under the id of the calling
 * user.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  GetSpeakerVoicePreviewRequestSchema,
  SpeakerVoicePreviewSchema,
  VoiceprintSamplePreviewSchema,
} from '#schema/vorlane/voiceprint/v1/preview_pb.ts';
import { VoiceprintReviewCapabilitiesSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
import {
  ListVoiceprintsRequestSchema,
  ListVoiceprintsResponseSchema,
  SetVoiceprintDisplayNameRequestSchema,
  SetVoiceprintRelationRequestSchema,
  SetVoiceprintSubjectRequestSchema,
  type Voiceprint,
  VoiceprintResponseSchema,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { hasEnded } from '../realtime/recordingState.ts';
import { soundOfSample } from './samples.ts';
import { speakerSound, withPreview } from './sounds.ts';

/** Handles requests for the user's voiceprints. This service can't recognise voices, so it only stores them. */
export const voiceprints: Controller = (context) => {
  const collection = context.collections.voiceprints;

  function list(call: ApiRequest) {
    const { relationId } = read(ListVoiceprintsRequestSchema, call);
    const ownVoiceprints = collection.of(call.uid);
    // Without a relation id in the request, every voiceprint of the user is returned.
    const wanted = ownVoiceprints.filter(
      (each) => !relationId || each.linkedRelationId === relationId,
    );
    return reply(ListVoiceprintsResponseSchema, { voiceprints: wanted });
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(VoiceprintResponseSchema, { voiceprint: collection.get(uid, params.id!) });

  // Fields that aren't in the change keep their stored values, and updatedAt is set last. The
  // content revision stays the same, because it counts changes of samples and not of names or
  // links. Callers read their request before this runs, so a request that can't be read changes
  // nothing.
  function change({ uid, params }: ApiRequest, changed: Partial<Voiceprint>) {
    const voiceprint = {
      ...collection.get(uid, params.id!),
      ...changed,
      updatedAt: timestampNow(),
    };
    return reply(VoiceprintResponseSchema, {
      voiceprint: collection.put(uid, params.id!, voiceprint),
    });
  }

  const rename = (call: ApiRequest) =>
    change(call, { displayName: read(SetVoiceprintDisplayNameRequestSchema, call).displayName });
  const setSubject = (call: ApiRequest) =>
    change(call, { subject: read(SetVoiceprintSubjectRequestSchema, call).subject });
  // The field has a different name in the request than in the voiceprint, so it can't be passed on
  // as it is.
  const link = (call: ApiRequest) =>
    change(call, {
      linkedRelationId: read(SetVoiceprintRelationRequestSchema, call).relationId,
    });

  async function playSample(call: ApiRequest) {
    // This also checks that the sample belongs to the user, so it must come before an address is
    // made for the file.
    const sound = await soundOfSample(context, call, call.params.sample!);
    // If the file isn't found in the store, the type is left undefined and the preview is still
    // returned. A sound that starts at 1500 ms and lasts 2500 ms gets an address ending in
    // #t=1.5,4.
    const mimeType = context.objects.find(sound.key)?.contentType;
    return reply(VoiceprintSamplePreviewSchema, { ...withPreview(context, call, sound), mimeType });
  }

  async function playSpeaker(call: ApiRequest) {
    const { speakerId } = read(GetSpeakerVoicePreviewRequestSchema, call);
    // The preview plays the speaker's longest segment, and the text is that of the same segment,
    // so the two belong together.
    const { sound, text } = await speakerSound(context, call, call.params.id!, speakerId);
    const preview = { ...withPreview(context, call, sound), sampleText: text };
    return reply(SpeakerVoicePreviewSchema, preview);
  }

  /** Returns which features the client can offer. Enrollment isn't offered during a recording. */
  function capabilities({ uid }: ApiRequest) {
    // One recording that hasn't ended is enough to withhold enrollment. A recording without a
    // snapshot doesn't count as running.
    const isRecording = context.collections.recordings
      .of(uid)
      .some(({ snapshot }) => snapshot && !hasEnded(snapshot));
    return reply(VoiceprintReviewCapabilitiesSchema, {
      reviewReadySupported: true,
      rankedCandidatesSupported: true,
      mergeSupported: true,
      assessedEnrollmentSupported: !isRecording,
      postRecordingReviewSupported: true,
    });
  }

  return {
    calls: [
      ['GET', '/voiceprints', 'user', list],
      ['GET', '/voiceprints/review-capabilities', 'user', capabilities],
      ['GET', '/voiceprints/{id}', 'user', get],
      ['PUT', '/voiceprints/{id}/display-name', 'user', rename],
      ['PUT', '/voiceprints/{id}/subject', 'user', setSubject],
      ['PUT', '/voiceprints/{id}/relation', 'user', link],
      ['GET', '/voiceprints/{id}/samples/{sample}/preview', 'user', playSample],
      ['GET', '/moments/{id}/speaker-voice-preview', 'user', playSpeaker],
    ],
  };
};

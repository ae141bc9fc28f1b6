/*
 * Answers the calls that list, show, edit and play voiceprints. Edits share one path, which merges
 * the changed field into the stored voiceprint and replies with the result. Both playback calls
 * first find a sound, through a kept sample or through a speaker in a moment, and then turn it
 * into a temporary address. The table at the end ties each handler to its method and path.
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
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { hasEnded } from '../realtime/recordingState.ts';
import { soundOfSample } from './samples.ts';
import { speakerSound, withPreview } from './sounds.ts';

/** The user's voiceprints. No voice is ever recognised by them. */
export const voiceprints: Family = (ground) => {
  const shelf = ground.shelves.voiceprints;

  function list(asked: Asked) {
    const { relationId } = read(ListVoiceprintsRequestSchema, asked);
    const known = shelf.of(asked.uid);
    // An empty relationId sets no filter, so every voiceprint of the user is listed.
    const wanted = known.filter((each) => !relationId || each.linkedRelationId === relationId);
    return reply(ListVoiceprintsResponseSchema, { voiceprints: wanted });
  }

  const get = ({ uid, params }: Asked) =>
    reply(VoiceprintResponseSchema, { voiceprint: shelf.get(uid, params.id!) });

  function change({ uid, params }: Asked, changed: Partial<Voiceprint>) {
    // Later spreads win, so the change replaces the stored field and the new time replaces the old
    // one. Fields that the request doesn't concern are carried over from the stored voiceprint.
    const voiceprint = { ...shelf.get(uid, params.id!), ...changed, updatedAt: timestampNow() };
    return reply(VoiceprintResponseSchema, { voiceprint: shelf.put(uid, params.id!, voiceprint) });
  }

  const rename = (asked: Asked) =>
    change(asked, { displayName: read(SetVoiceprintDisplayNameRequestSchema, asked).displayName });
  const setSubject = (asked: Asked) =>
    change(asked, { subject: read(SetVoiceprintSubjectRequestSchema, asked).subject });
  const link = (asked: Asked) =>
    change(asked, {
      linkedRelationId: read(SetVoiceprintRelationRequestSchema, asked).relationId,
    });

  async function playSample(asked: Asked) {
    const sound = await soundOfSample(ground, asked, asked.params.sample!);
    // Read from the stored object, since a sample may be an uploaded file or a moment's recording
    // and not just the WAV written for a live recording. It stays undefined if the object isn't
    // found.
    const mimeType = ground.objects.find(sound.key)?.contentType;
    return reply(VoiceprintSamplePreviewSchema, { ...withPreview(ground, asked, sound), mimeType });
  }

  async function playSpeaker(asked: Asked) {
    const { speakerId } = read(GetSpeakerVoicePreviewRequestSchema, asked);
    // In this route the id in the path names a moment, not a voiceprint.
    const { sound, text } = await speakerSound(ground, asked, asked.params.id!, speakerId);
    // The address ends in the stretch in seconds: a start of 2000 ms and a duration of 3000 ms
    // give #t=2,5. The text is that of the same transcript segment, so it matches what is heard.
    const preview = { ...withPreview(ground, asked, sound), sampleText: text };
    return reply(SpeakerVoicePreviewSchema, preview);
  }

  /** While somebody records, their voices are learnt from what they say. Nobody has to read anything aloud then. */
  function capabilities({ uid }: Asked) {
    // One recording with a snapshot that hasn't ended is enough. A recording without a snapshot
    // doesn't count as running.
    const isRecording = ground.shelves.recordings
      .of(uid)
      .some(({ snapshot }) => snapshot && !hasEnded(snapshot));
    // Only assessed enrollment depends on the recording state; the other capabilities are
    // constant.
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

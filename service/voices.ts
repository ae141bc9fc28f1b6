/*
 * Lets the user say who a speaker in a moment is, and keeps the voiceprints that result. A
 * correction updates the speaker map and the voiceprint at once, but is stored as still running.
 * The first request for it marks it as completed and adds the voiceprint as its result. The
 * correction holds the feature id inside its speaker, which is how the later request finds the
 * voiceprint again.
 */
import { create } from '#schema/runtime.ts';
import { TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import {
  VoiceprintRegistrationOutcome,
  VoiceprintRegistrationResultSchema,
} from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import {
  type CorrectMomentSpeakerRequest,
  CorrectMomentSpeakerRequestSchema,
  MomentSpeakerCorrectionSchema,
  MomentSpeakerCorrectionStatus,
  SpeakerCorrectionCapabilitiesSchema,
  SpeakerCorrectionStepState,
} from '#schema/vorlane/voiceprint/v1/speaker_correction_pb.ts';
import { VoiceprintReviewCapabilitiesSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
import {
  ListVoiceprintsResponseSchema,
  type Voiceprint,
  VoiceprintSchema,
  VoiceprintStatus,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Asked, Family } from './ground/calls.ts';
import { expectRevision } from './ground/etags.ts';
import { read, reply, required } from './ground/messages.ts';
import { Shelf } from './ground/shelf.ts';
import { changeSpeakerMap } from './speakerMaps.ts';

const { COMPLETED, RUNNING, NOT_REQUIRED } = SpeakerCorrectionStepState;

/** The user's voiceprints. They come from corrections of speakers alone, and no voice is ever recognised by them. */
export const voices: Family = (ground) => {
  const { shelves, state } = ground;
  const voiceprints = new Shelf(state, 'voiceprint', VoiceprintSchema);
  const corrections = new Shelf(state, 'speaker_correction', MomentSpeakerCorrectionSchema);

  // Returns the chosen voiceprint, or a new one that isn't stored yet; correct stores it after
  // raising its sample count. Without a target there is no value to take a name from, so required
  // is given the field's name to report.
  function voiceprintFor(uid: number, { target }: CorrectMomentSpeakerRequest): Voiceprint {
    if (target.case === 'existingFeatureId') return voiceprints.get(uid, target.value);
    const { displayName, subject, linkRelationId } = required(target.value, 'target');
    const featureId = `voiceprint-${state.nextId('voiceprint')}`;
    const made = { featureId, displayName, subject, linkedRelationId: linkRelationId };
    const status = VoiceprintStatus.ACTIVE;
    return create(VoiceprintSchema, { ...made, status, contentRevision: 0n });
  }

  /** The speaker has the right name at once; the voice is learnt until the correction is asked about. */
  function correct(asked: Asked) {
    const { uid, params } = asked;
    const request = read(CorrectMomentSpeakerRequestSchema, asked);
    const { summaryRunId: runId } = shelves.moments.get(uid, params.id!).moment!;
    const map = shelves.speakerMaps.get(uid, runId);
    // The revision is optional. Without it the map is compared with its own revision, so the check
    // passes.
    const expected = request.expectedSpeakerMapRevision ?? map.revision;
    expectRevision(map, expected, 'SPEAKER_MAP_CONFLICT');

    // An alias makes one speaker count as another. It is dropped only if the user wants this
    // speaker separate again; the aliases of other speakers stay.
    const aliases = map.speakerAliases?.aliases.filter(
      ({ sourceSpeakerId }) =>
        !request.restoreSeparateSpeaker || sourceSpeakerId !== request.speakerId,
    );
    const alias = aliases?.find(({ sourceSpeakerId }) => sourceSpeakerId === request.speakerId);
    // If speaker-2 is an alias of speaker-1, a correction of speaker-2 names speaker-1. With
    // restoreSeparateSpeaker the alias is already gone from the list, so speaker-2 itself is
    // named.
    const speakerId = alias?.canonicalSpeakerId ?? request.speakerId;
    const voiceprint = voiceprintFor(uid, request);
    const { featureId, displayName, subject, linkedRelationId } = voiceprint;
    // The name is copied as it is now, so the confirmation keeps it even if the voiceprint gets
    // another name.
    const confirmation = { featureId, displayNameSnapshot: displayName };
    const speaker = create(TranscriptSpeakerSchema, {
      speakerId,
      displayName,
      subject,
      relationId: linkedRelationId,
      voiceprintResolution: { outcome: { case: 'userConfirmed', value: confirmation } },
    });
    // The speaker's old entry is removed before the new one is added, and the set prevents a
    // second confirmation of the same id, so repeated corrections leave one entry each. A map
    // without aliases stays without them, which is why the list can be relied on where it is used.
    const { speakerMapRevision } = changeSpeakerMap(ground, uid, runId, {
      speakers: [...map.speakers.filter((each) => each.speakerId !== speakerId), speaker],
      confirmedSpeakerIds: [...new Set([...map.confirmedSpeakerIds, speakerId])],
      speakerAliases: map.speakerAliases && { ...map.speakerAliases, aliases: aliases! },
    });

    // Only the count changes: no sample is added and the content revision stays as it was. A new
    // voiceprint goes from 0 to 1.
    const sampleCount = voiceprint.sampleCount + 1;
    voiceprints.put(uid, featureId, { ...voiceprint, sampleCount });
    const correctionId = `correction-${state.nextId('speaker_correction')}`;
    // The map has already changed, so identitySync is completed from the start. Enrollment is the
    // one step left for proceed to finish.
    const correction = create(MomentSpeakerCorrectionSchema, {
      correctionId,
      request,
      speaker,
      speakerMapRevision,
      status: MomentSpeakerCorrectionStatus.RUNNING,
      identitySync: { state: COMPLETED },
      enrollment: { state: RUNNING },
      priorSampleCleanup: { state: NOT_REQUIRED },
      compensation: { state: NOT_REQUIRED },
    });
    return reply(MomentSpeakerCorrectionSchema, corrections.put(uid, correctionId, correction));
  }

  // Serves both the request for a correction and its retry. Asking again is harmless to the state:
  // the correction stays completed, and its result is filled with the voiceprint as it is stored
  // at that time.
  function proceed({ uid, params }: Asked) {
    const correction = corrections.get(uid, params.id!);
    const resolution = correction.speaker?.voiceprintResolution?.outcome;
    // Corrections made above always contain a confirmed feature id; the fallback only covers the
    // optional fields of the message.
    const featureId = resolution?.value?.featureId ?? '';
    const done = {
      ...correction,
      status: MomentSpeakerCorrectionStatus.COMPLETED,
      enrollment: { ...correction.enrollment!, state: COMPLETED },
      registration: create(VoiceprintRegistrationResultSchema, {
        voiceprint: voiceprints.get(uid, featureId),
        outcome: VoiceprintRegistrationOutcome.CREATED,
      }),
    };
    return reply(
      MomentSpeakerCorrectionSchema,
      corrections.put(uid, correction.correctionId, done),
    );
  }

  const list = ({ uid }: Asked) =>
    reply(ListVoiceprintsResponseSchema, { voiceprints: voiceprints.of(uid) });
  const correctionCapabilities = () =>
    reply(SpeakerCorrectionCapabilitiesSchema, { enabled: true });
  // No field is set, so the client isn't told of any supported review feature.
  const reviewCapabilities = () => reply(VoiceprintReviewCapabilitiesSchema);

  return {
    calls: [
      ['GET', '/voiceprints', 'user', list],
      ['GET', '/voiceprints/speaker-correction-capabilities', 'user', correctionCapabilities],
      ['GET', '/voiceprints/review-capabilities', 'user', reviewCapabilities],
      ['POST', '/moments/{id}/speaker-corrections', 'user', correct],
      ['GET', '/speaker-corrections/{id}', 'user', proceed],
      ['POST', '/speaker-corrections/{id}:retry', 'user', proceed],
    ],
  };
};

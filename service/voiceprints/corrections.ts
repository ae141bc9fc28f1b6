/*
 * A correction gives a speaker of a moment another voiceprint, both in the speaker map and in what
 * has been learned from the voice. `correct` checks the revision of the map, chooses the
 * voiceprint, renames the speaker, and then moves the sample with `relearn`. The speaker id
 * returned by `renameSpeaker` decides whose sample is moved, so these two steps can't be swapped.
 * All of this happens in the first request, but the correction is stored as running, and
 * `readCompleted` marks it as completed when the client asks for it.
 */
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import { type SpeakerAlias, TranscriptSpeakerSchema } from '#schema/agent/summary/v1/speaker_pb.ts';
import { create } from '#schema/runtime.ts';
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
import {
  type Voiceprint,
  VoiceprintSampleSource,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { runIdOf } from '../collections.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { expectRevision } from '../core/etags.ts';
import { read, reply, required } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { changeSpeakerMap } from '../speakerMaps.ts';
import { newVoiceprint, withSamples } from './enrol.ts';
import { forgetSample, keepSample, samplesOf } from './samples.ts';

const { COMPLETED, RUNNING, NOT_REQUIRED } = SpeakerCorrectionStepState;

/**
 * Shared with the code that deletes voiceprints, which uses it to delete the corrections that name
 * them.
 */
export const correctionsOf = (state: State) =>
  new Collection(state, 'speaker_correction', MomentSpeakerCorrectionSchema);

/** Handles requests to correct a wrongly recognised speaker of a moment. */
export const corrections: Controller = (context) => {
  const { collections, state } = context;
  const { voiceprints } = collections;
  const collection = correctionsOf(state);

  function voiceprintFor(uid: number, { target }: CorrectMomentSpeakerRequest): Voiceprint {
    if (target.case === 'existingFeatureId') return voiceprints.get(uid, target.value);
    return newVoiceprint(context, required(target.value, 'target'));
  }

  /**
   * Removes the samples of a wrongly recognised speaker from all voiceprints. Returns whether there were any samples.
   */
  function unlearn(uid: number, speaker: Parameters<typeof samplesOf>[2]): boolean {
    // The ids are collected first, because they are needed for the voiceprints as well as for the
    // samples themselves.
    const wrong = samplesOf(context, uid, speaker);
    for (const voiceprint of voiceprints.of(uid)) {
      const remainingSamples = voiceprint.samples.filter(
        ({ sampleId }) => !wrong.includes(sampleId),
      );
      // Only voiceprints that lose a sample are stored again. One that goes from three samples to
      // two is written, while one that keeps all three keeps its revision and time of change.
      if (remainingSamples.length < voiceprint.samples.length)
        voiceprints.put(uid, voiceprint.featureId, withSamples(voiceprint, remainingSamples));
    }
    // The samples are forgotten after the voiceprints have stopped listing them, so no voiceprint
    // refers to a sample that is gone.
    for (const sampleId of wrong) forgetSample(context, uid, sampleId);
    return wrong.length > 0;
  }

  /** Names a speaker after a voiceprint, as the user has requested. */
  function renameSpeaker(
    uid: number,
    runId: string,
    map: RunSpeakerMap,
    { speakerId: sourceId, restoreSeparateSpeaker }: CorrectMomentSpeakerRequest,
    { featureId, displayName, subject, linkedRelationId }: Voiceprint,
  ) {
    // With `restoreSeparateSpeaker`, the alias of this speaker is dropped, and the speaker gets an
    // entry of its own again.
    const isKept = (alias: SpeakerAlias) =>
      !restoreSeparateSpeaker || alias.sourceSpeakerId !== sourceId;
    const aliases = map.speakerAliases?.aliases.filter(isKept) ?? [];
    const alias = aliases.find(({ sourceSpeakerId }) => sourceSpeakerId === sourceId);
    // An alias leads to the speaker under whom the voice is listed. If `speaker-2` is an alias of
    // `speaker-1`, correcting `speaker-2` renames `speaker-1`. If the alias was dropped above,
    // `speaker-2` itself is renamed.
    const speakerId = alias?.canonicalSpeakerId ?? sourceId;
    // `readCompleted` later finds the voiceprint by this `featureId`.
    const confirmation = { featureId, displayNameSnapshot: displayName };
    const speaker = create(TranscriptSpeakerSchema, {
      speakerId,
      displayName,
      subject,
      relationId: linkedRelationId,
      voiceprintResolution: { outcome: { case: 'userConfirmed', value: confirmation } },
    });
    // The new entry replaces the one with the same id and moves to the end of the list. The set
    // keeps a speaker who is corrected twice from being listed twice as confirmed. A map without
    // aliases stays without them.
    const { speakerMapRevision } = changeSpeakerMap(context, uid, runId, {
      speakers: [...map.speakers.filter((each) => each.speakerId !== speakerId), speaker],
      confirmedSpeakerIds: [...new Set([...map.confirmedSpeakerIds, speakerId])],
      speakerAliases: map.speakerAliases && { ...map.speakerAliases, aliases },
    });
    return { speaker, speakerMapRevision };
  }

  /**
   * Adds the voice of a speaker to the right voiceprint, and removes it from all others. Returns whether any of them had
   * it.
   */
  const relearn = (
    uid: number,
    voice: { momentId: string; speakerId: string },
    voiceprint: Voiceprint,
  ) =>
    state.transact(() => {
      // Must come before `keepSample`. Otherwise the new sample would belong to the same voice and
      // be removed with the old ones.
      const wasLearned = unlearn(uid, voice);
      const fields = { source: VoiceprintSampleSource.MOMENT_SPEAKER };
      const sample = keepSample(context, uid, voice, fields);
      // Read again, because `unlearn` may just have stored this voiceprint with fewer samples, and
      // the older copy would bring them back. A new voiceprint isn't found yet, so the given one
      // is used and stored for the first time.
      const current = voiceprints.find(uid, voiceprint.featureId) ?? voiceprint;
      voiceprints.put(uid, current.featureId, withSamples(current, [...current.samples, sample]));
      return wasLearned;
    });

  /** Corrects the name of a speaker, and adds the voice to the voiceprint of the right person. */
  function correct(call: ApiRequest) {
    const { uid, params } = call;
    const request = read(CorrectMomentSpeakerRequestSchema, call);
    const runId = runIdOf(params.id!);
    const map = collections.speakerMaps.get(uid, runId);
    // A client that sends no revision accepts the current one, and the check then passes.
    const expected = request.expectedSpeakerMapRevision ?? map.revision;
    expectRevision(map, expected, 'SPEAKER_MAP_CONFLICT');

    // Comes after the revision check, so a conflict creates no voiceprint. An unknown existing
    // voiceprint throws here, before the map is changed.
    const voiceprint = voiceprintFor(uid, request);
    const { speaker, speakerMapRevision } = renameSpeaker(uid, runId, map, request, voiceprint);
    const { speakerId } = speaker;
    // Uses the id from the renamed entry, not the one in the request, because the two differ when
    // the speaker is an alias.
    const wasLearned = relearn(uid, { momentId: params.id!, speakerId }, voiceprint);
    const correctionId = `correction-${state.nextId('speaker_correction')}`;
    // The name and the sample are already stored at this point. The enrollment is still reported
    // as running, so that the client requests the correction again.
    const correction = create(MomentSpeakerCorrectionSchema, {
      correctionId,
      request,
      speaker,
      speakerMapRevision,
      status: MomentSpeakerCorrectionStatus.RUNNING,
      identitySync: { state: COMPLETED },
      enrollment: { state: RUNNING },
      priorSampleCleanup: { state: wasLearned ? COMPLETED : NOT_REQUIRED },
      compensation: { state: NOT_REQUIRED },
    });
    return reply(MomentSpeakerCorrectionSchema, collection.put(uid, correctionId, correction));
  }

  /** Completes a correction when the client requests it. */
  function readCompleted({ uid, params }: ApiRequest) {
    const correction = collection.get(uid, params.id!);
    const resolution = correction.speaker?.voiceprintResolution?.outcome;
    const featureId = resolution?.value?.featureId ?? '';
    // A repeated request builds the same completed state again, but with the voiceprint as it is
    // now, so later changes to it are visible.
    const done = {
      ...correction,
      status: MomentSpeakerCorrectionStatus.COMPLETED,
      enrollment: { ...correction.enrollment!, state: COMPLETED },
      registration: create(VoiceprintRegistrationResultSchema, {
        voiceprint: voiceprints.get(uid, featureId),
        outcome: VoiceprintRegistrationOutcome.CREATED,
      }),
    };
    return reply(MomentSpeakerCorrectionSchema, collection.put(uid, correction.correctionId, done));
  }

  const capabilities = () => reply(SpeakerCorrectionCapabilitiesSchema, { enabled: true });

  // A retry is answered like a normal read, and does not rename or learn anything again.
  return {
    calls: [
      ['GET', '/voiceprints/speaker-correction-capabilities', 'user', capabilities],
      ['POST', '/moments/{id}/speaker-corrections', 'user', correct],
      ['GET', '/speaker-corrections/{id}', 'user', readCompleted],
      ['POST', '/speaker-corrections/{id}:retry', 'user', readCompleted],
    ],
  };
};

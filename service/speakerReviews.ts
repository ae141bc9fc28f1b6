/*
 * Works out which speakers of a moment still need a name, and offers voiceprints to compare a
 * speaker with. `speakerReviewOf` only reads the moment, its transcript and its speaker map, and
 * the review route replies with what it finds. `compare` and `candidates` share the `jobs`
 * collection: one stores a completed job under its id, the other returns it by that id, so a job
 * has to be started before it can be fetched.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { create } from '#schema/runtime.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  type SpeakerReviewPrompt,
  SpeakerReviewPromptSchema,
} from '#schema/vorlane/moment/v1/speaker_review_pb.ts';
import {
  SpeakerVoiceprintCandidatesJobSchema,
  StartSpeakerVoiceprintCandidatesJobRequestSchema,
  StartSpeakerVoiceprintCandidatesJobResponseSchema,
} from '#schema/vorlane/voiceprint/v1/speaker_candidate_pb.ts';
import { GetMomentSpeakerReviewResponseSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
import { VoiceprintStatus } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import { type Collections, runIdOf } from './collections.ts';
import type { Controller } from './controller.ts';
import { Collection } from './core/collection.ts';
import { expectRevision } from './core/etags.ts';
import { HttpError } from './core/httpError.ts';
import { read, reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import { sampleSpeakers } from './sample/speech.ts';

/**
 * A name from the sample list counts as no name. The comparison is exact, so a name that differs
 * only in case already counts as a real one.
 */
export const isNameless = (displayName: string): boolean =>
  sampleSpeakers.some((speaker) => speaker.displayName === displayName);

/** Returns the speakers whom the user should name, or undefined if there are none. */
export function speakerReviewOf(
  { moments, transcripts, speakerMaps }: Collections,
  uid: number,
  momentId: string | bigint,
): SpeakerReviewPrompt | undefined {
  const { id, status } = moments.get(uid, momentId).moment!;
  const transcript = transcripts.find(uid, momentId);
  const map = speakerMaps.find(uid, runIdOf(id));
  // There is nothing to ask before the moment is done and has both a transcript and a speaker map.
  // The code below relies on all three.
  if (status !== MomentStatus.DONE || !transcript || !map) return undefined;
  const items = map.speakers.flatMap((speaker) => {
    const { speakerId, displayName } = speaker;
    const said = transcript.segments.filter((each) => each.speaker?.speakerId === speakerId);
    // Either is enough: a confirmed speaker is known even with a sample name, and a speaker with
    // another name is known without being confirmed.
    const isKnown = map.confirmedSpeakerIds.includes(speakerId) || !isNameless(displayName);
    // Speakers without a segment are left out as well, which is why `said[0]` below always exists.
    if (isKnown || said.length === 0) return [];
    // Two segments of 1200n and 800n give a speaking time of 2000n and a count of 2. A segment
    // without a duration adds 0n but is still counted.
    return {
      speaker,
      sampleText: said[0]!.text,
      speakingMs: said.reduce((sum, { durationMs = 0n }) => sum + durationMs, 0n),
      segmentCount: said.length,
      previewAvailable: true,
    };
  });
  if (items.length === 0) return undefined;
  return create(SpeakerReviewPromptSchema, {
    momentId: id,
    reviewId: `review-${runIdOf(id)}`,
    transcriptRevision: transcript.revision,
    items,
  });
}

/**
 * Asks users who the speakers of a moment are, and suggests voiceprints. There is no voice recognition here, so the
 * similarities are made up.
 */
export const speakerReviews: Controller = ({ collections, state }) => {
  const jobs = new Collection(
    state,
    'voiceprint_candidate_job',
    SpeakerVoiceprintCandidatesJobSchema,
  );

  const review = ({ uid, params }: ApiRequest) =>
    reply(GetMomentSpeakerReviewResponseSchema, {
      prompt: speakerReviewOf(collections, uid, params.id!),
    });

  /**
   * Creates a job that is completed at once. The response still says `RUNNING`, because clients read the result only
   * when they ask for the job again.
   */
  function compare(call: ApiRequest) {
    const { uid, params } = call;
    const request = read(StartSpeakerVoiceprintCandidatesJobRequestSchema, call);
    const { expectedTranscriptRevision: transcriptRevision, limit } = request;
    const transcript = collections.transcripts.get(uid, params.id!);
    // The revision is compared before a job id is taken and a job is stored.
    expectRevision(transcript, transcriptRevision, 'MOMENT_TRANSCRIPT_CONFLICT');
    const speakerId = params.speaker!;
    // A speaker exists for this call only if at least one segment of the transcript is theirs;
    // being in the speaker map is not enough.
    if (!transcript.segments.some(({ speaker }) => speaker?.speakerId === speakerId))
      throw new HttpError(404, 'VOICEPRINT_SPEAKER_NOT_FOUND', 'There is no speaker with this id');
    const known = collections.voiceprints
      .of(uid)
      .filter(({ status }) => status === VoiceprintStatus.ACTIVE);
    // The similarity depends on nothing but the position in the list: the first three active
    // voiceprints get 0.6, 0.3 and 0.2, and `limit` cuts the list before that.
    const job = create(SpeakerVoiceprintCandidatesJobSchema, {
      jobId: `voiceprint-candidates-${state.nextId('voiceprint_candidate_job')}`,
      momentId: BigInt(params.id!),
      speakerId,
      transcriptRevision,
      status: DurableJobStatus.COMPLETED,
      candidates: known
        .slice(0, limit)
        .map((voiceprint, rank) => ({ voiceprint, similarity: 0.6 / (rank + 1) })),
      createdAt: timestampNow(),
    });
    jobs.put(uid, job.jobId, job);
    // This is a copy, so the stored job keeps its candidates and its completed status for the
    // later request.
    const begun = { ...job, status: DurableJobStatus.RUNNING, candidates: [] };
    return reply(StartSpeakerVoiceprintCandidatesJobResponseSchema, { job: begun });
  }

  const candidates = ({ uid, params }: ApiRequest) =>
    reply(SpeakerVoiceprintCandidatesJobSchema, jobs.get(uid, params.id!));

  return {
    calls: [
      ['GET', '/moments/{id}/speaker-review', 'user', review],
      ['POST', '/moments/{id}/speakers/{speaker}/voiceprint-candidate-jobs', 'user', compare],
      ['GET', '/voiceprint-candidate-jobs/{id}', 'user', candidates],
    ],
  };
};

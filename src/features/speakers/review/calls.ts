/*
 * Reads the speaker review of a moment, and runs two kinds of jobs on the service: the search for
 * similar voiceprints and the merge of two voiceprints. Both job calls send a start request with
 * an idempotency key, wait for the job to end, and check that its result belongs to the request
 * before they convert it. Nothing is stored here, so callers must update the voiceprint store
 * themselves.
 */
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { parseVoiceprint, type Voiceprint } from '#models/speakers/voiceprint.ts';
import {
  parseVoiceprintHistoryReconciliation,
  type VoiceprintHistoryReconciliation,
} from '#models/speakers/voiceprintHistory.ts';
import { StartVoiceprintMutationJobResponseSchema } from '#schema/vorlane/voiceprint/v1/mutation_job_pb.ts';
import {
  type SpeakerVoiceprintCandidate as SpeakerVoiceprintCandidateMessage,
  SpeakerVoiceprintCandidatesJobSchema,
  StartSpeakerVoiceprintCandidatesJobRequestSchema,
  StartSpeakerVoiceprintCandidatesJobResponseSchema,
} from '#schema/vorlane/voiceprint/v1/speaker_candidate_pb.ts';
import { GetMomentSpeakerReviewResponseSchema } from '#schema/vorlane/voiceprint/v1/speaker_review_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { pollDurableJob } from '#transport/calls/durableJobs.ts';
import { followVoiceprintMutationJob } from '../voiceprints/voiceprintJobs.ts';
import { projectSpeakerReview } from './prompt.ts';

/** Voiceprint that sounds similar to a speaker. */
export interface SpeakerVoiceprintCandidate {
  voiceprint: Voiceprint;
  /** From 0 to 1. */
  similarity: number;
  person_description: string;
}

/**
 * Request to merge one voiceprint into another. The service refuses the merge if the expected revisions are outdated.
 */
export interface VoiceprintMergeInput {
  source_feature_id: string;
  target_feature_id: string;
  /** Decimal number as a string. */
  expected_source_content_revision: string;
  expected_target_content_revision: string;
  /**
   * Must stay the same when a request is repeated. `useVoiceprintMerge` therefore keeps the whole
   * input for a retry, instead of building a new one.
   */
  idempotency_key: string;
}

/** Returns the speakers whom the user should name, or undefined if there are none. */
export const getMomentSpeakerReview = (momentId: number, signal?: AbortSignal) =>
  apiCall('GET', path`/moments/${momentId}/speaker-review`, {
    signal,
    reply: GetMomentSpeakerReviewResponseSchema,
    read: ({ prompt }) => projectSpeakerReview(prompt),
  });

function parseCandidate(candidate: SpeakerVoiceprintCandidateMessage): SpeakerVoiceprintCandidate {
  // One candidate without a voiceprint makes the whole search fail, rather than being left out of
  // the list.
  if (!candidate.voiceprint) throw new Error('Invalid voiceprint candidate');
  return {
    voiceprint: parseVoiceprint(candidate.voiceprint),
    similarity: candidate.similarity,
    person_description: candidate.personDescription,
  };
}

/** Returns the voiceprints that sound similar to a speaker, beginning with the most similar. */
export async function getSpeakerVoiceprintCandidates(
  momentId: number,
  speakerId: string,
  transcriptRevision: number,
  idempotencyKey: string = randomUuid(),
  signal?: AbortSignal,
): Promise<SpeakerVoiceprintCandidate[]> {
  // The id is converted once, for the request and for the check of the result. A strict comparison
  // of a bigint with a number is false even for equal values: `5n === 5` is false.
  const speaker = { momentId: BigInt(momentId), speakerId };
  const { job } = await apiCall(
    'POST',
    path`/moments/${momentId}/speakers/${speakerId}/voiceprint-candidate-jobs`,
    {
      signal,
      body: messageBody(StartSpeakerVoiceprintCandidatesJobRequestSchema, {
        ...speaker,
        expectedTranscriptRevision: BigInt(transcriptRevision),
        limit: 20,
        idempotency: { key: idempotencyKey },
      }),
      reply: StartSpeakerVoiceprintCandidatesJobResponseSchema,
    },
  );
  if (!job) throw new Error('Invalid voiceprint candidates response');
  const ended = await pollDurableJob(job, {
    type: SpeakerVoiceprintCandidatesJobSchema,
    path: (id) => path`/voiceprint-candidate-jobs/${id}`,
    signal,
  });
  // Candidates count only for the same speaker and the same revision of the transcript. If
  // revision 7 was requested and the job ended with revision 8, the call throws.
  const isWanted =
    ended.momentId === speaker.momentId &&
    ended.speakerId === speakerId &&
    ended.transcriptRevision === BigInt(transcriptRevision);
  if (!isWanted) throw new Error(t('common.loadFailed'));
  // Sorts by falling similarity, so 0.9 comes before 0.7. With equal values the difference is 0,
  // and the ids decide, which keeps the order the same between calls.
  return ended.candidates
    .map(parseCandidate)
    .sort(
      (one, other) =>
        other.similarity - one.similarity ||
        one.voiceprint.feature_id.localeCompare(other.voiceprint.feature_id),
    );
}

/** Merges two voiceprints, and returns the remaining voiceprint. */
export async function mergeVoiceprints(
  input: VoiceprintMergeInput,
  signal?: AbortSignal,
): Promise<Voiceprint & { history_reconciliation?: VoiceprintHistoryReconciliation }> {
  // The revisions stay decimal strings all the way. Converting them to numbers could change digits
  // above 2^53, and the expected revision would no longer match.
  const { job } = await apiCall('POST', '/voiceprint-merge-jobs', {
    signal,
    body: {
      sourceFeatureId: input.source_feature_id,
      targetFeatureId: input.target_feature_id,
      expectedSourceContentRevision: input.expected_source_content_revision,
      expectedTargetContentRevision: input.expected_target_content_revision,
      idempotency: { key: input.idempotency_key },
    },
    reply: StartVoiceprintMutationJobResponseSchema,
  });
  if (!job) throw new Error('Invalid merge job response');
  const { result } = await followVoiceprintMutationJob(
    job,
    signal,
    (each) => each.result.case === 'merge',
  );
  // With any other kind of result, `merge` is undefined and the check below fails, since undefined
  // never equals a requested id.
  const merge = result.case === 'merge' ? result.value : undefined;
  const isWanted =
    merge?.sourceFeatureId === input.source_feature_id &&
    merge.voiceprint?.featureId === input.target_feature_id;
  // Both ids must fit: the source that was merged away and the target that remains. Passing this
  // check also proves that `merge.voiceprint` exists, on which the assertion below relies.
  if (!isWanted) throw new Error('Invalid merged voiceprint response');
  // The reconciliation of the history is optional and stays undefined if the result has none.
  // `useVoiceprintMerge` hands it to `trackVoiceprintHistory`.
  return {
    ...parseVoiceprint(merge.voiceprint!),
    history_reconciliation:
      merge.historyReconciliation &&
      parseVoiceprintHistoryReconciliation(merge.historyReconciliation),
  };
}

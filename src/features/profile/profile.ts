/*
 * Turns the service's profile reply into the plain objects that the client works with.
 * `mapProfile` goes through the reply from the top and hands thoughts and facts to their own
 * mappers, while goals, relations, attention, evidence and warnings go to mappers from other
 * modules. Missing parts become empty lists, zeros or undefined, so a user without a profile still
 * gets a complete object.
 */
import { mapEvidenceRef, type ProfileEvidence } from '#models/people/evidence.ts';
import { mapProfileRelation, type ProfileRelation } from '#models/people/relation.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ProfileFact as ProfileFactMessage,
  ProfileFactTemporalMode,
} from '#schema/vorlane/profile/v1/fact_pb.ts';
import type { GetProfileResponse } from '#schema/vorlane/profile/v1/profile_pb.ts';
import type { ProfileThought as ProfileThoughtMessage } from '#schema/vorlane/profile/v1/thought_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';
import { mapRecentAttention, type RecentAttention } from './attention.ts';
import { mapProfileGoal, type ProfileGoal } from './goal.ts';

/** The user's opinion on a topic. */
export interface ProfileThought {
  thought_id: string;
  topic: string;
  headline?: string;
  content: string;
  occurred_at?: string;
  quote?: string;
  evidence: ProfileEvidence[];
}

export interface ProfileThoughtGroup {
  group_id: string;
  name: string;
  headline?: string;
  thoughts: ProfileThought[];
}

export interface ProfileFact {
  fact_id: string;
  title: string;
  content: string;
  headline?: string;
  quote?: string;
  evidence: ProfileEvidence[];
  occurred_at?: string;
  /** Whether the fact is permanent, current or outdated. */
  temporal_mode: WordOf<typeof ProfileFactTemporalMode> | 'unspecified';
}

/** Everything that the service has learned about the user. */
export interface Profile {
  /** Describes the user in one sentence. */
  positioning?: string;
  fact_count: number;
  recent_attention?: RecentAttention;
  thought_source_record_count: number;
  /**
   * The timeline and the groups are mapped separately, so a thought that is in both becomes two
   * objects: compare by `thought_id`, not by identity.
   */
  thoughts: ProfileThought[];
  thought_groups: ProfileThoughtGroup[];
  fact_categories: { category_id: string; name: string; facts: ProfileFact[] }[];
  /** Only the first goals. `listProfileGoals` returns all of them. */
  goals: ProfileGoal[];
  /** Only the first people. `listProfileRelations` returns all of them. */
  relations: ProfileRelation[];
  profile_etag: string;
  generated_at?: string;
  warnings: MomentWarning[];
}

/**
 * Protobuf gives an empty text for one that was not sent. `||` turns it into undefined for the
 * optional fields, so a quote of '' is absent here, while `topic` and `content` stay as they are,
 * even when empty.
 */
const mapThought = (thought: ProfileThoughtMessage): ProfileThought => ({
  thought_id: thought.thoughtId,
  topic: thought.topic,
  headline: thought.headline || undefined,
  content: thought.content,
  occurred_at: timestampToIso(thought.occurredAt),
  quote: thought.quote || undefined,
  evidence: thought.evidence.map(mapEvidenceRef),
});

/**
 * A temporal mode without a known word becomes 'unspecified', which keeps the fact in the list
 * instead of dropping it or failing the reply.
 */
const mapFact = (fact: ProfileFactMessage): ProfileFact => ({
  fact_id: fact.factId,
  title: fact.title,
  content: fact.content,
  headline: fact.headline || undefined,
  quote: fact.quote || undefined,
  evidence: fact.evidence.map(mapEvidenceRef),
  occurred_at: timestampToIso(fact.occurredAt),
  temporal_mode: enumWord(ProfileFactTemporalMode, fact.temporalMode) ?? 'unspecified',
});

/**
 * Goals, relations, warnings, the etag and the time stand beside the profile in the reply and not
 * in it, so they are filled even where `reply.profile` is missing.
 */
export function mapProfile(reply: GetProfileResponse): Profile {
  // The empty object stands in for a missing profile. The list of categories then needs its
  // default, and `overview` and `thoughts` are undefined, as they also are when just that part was
  // not sent; hence the `?.` on each use below.
  const { overview, thoughts, factCategories = [], recentAttention } = reply.profile ?? {};
  return {
    positioning: overview?.positioning || undefined,
    fact_count: overview?.factCount ?? 0,
    goals: reply.goals.map(mapProfileGoal),
    relations: reply.relations.map(mapProfileRelation),
    recent_attention: recentAttention && mapRecentAttention(recentAttention),
    thought_source_record_count: thoughts?.sourceRecordCount ?? 0,
    thoughts: (thoughts?.timeline ?? []).map(mapThought),
    thought_groups: (thoughts?.groups ?? []).map((group) => ({
      group_id: group.groupId,
      name: group.name,
      headline: group.headline || undefined,
      thoughts: group.thoughts.map(mapThought),
    })),
    fact_categories: factCategories.map(({ categoryId, name, facts }) => ({
      category_id: categoryId,
      name,
      facts: facts.map(mapFact),
    })),
    profile_etag: reply.profileEtag,
    generated_at: timestampToIso(reply.generatedAt),
    warnings: mapServiceWarnings(reply.warnings),
  };
}

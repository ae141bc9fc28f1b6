/*
 * Turns suggestion messages of the service into plain records with snake_case members.
 * `mapSuggestion` is the way in: it checks the id and the kind, converts the members that all
 * kinds share, and spreads in the one member that `mapPayload` picks by the payload case. Optional
 * texts that arrive empty become undefined, so that readers can chain them with `??`. A missing
 * id, a kind without a word or an incomplete voiceprint throws, whereas producers and hotword
 * sources without a word are dropped.
 */
import { mapSourceTask, type SourceTask } from '#features/personal/todos/todo.ts';
import { mapEvidenceRef, type ProfileEvidence } from '#models/people/evidence.ts';
import { mapRelationRole, type RelationRole } from '#models/people/relationRole.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import { type SpeakerSubjectName, speakerSubjectName } from '#schema/readers/speakerSubject.ts';
import {
  HotwordSuggestionSource,
  type Suggestion as SuggestionMessage,
  SuggestionAction,
  SuggestionKind as SuggestionKindEnum,
  SuggestionProducer,
  SuggestionResolutionReason,
  type VoiceprintOccurrence as VoiceprintOccurrenceMessage,
  type VoiceprintSuggestionPayload,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { invalidReply, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';

/** The kind of record that a suggestion creates or changes. */
export type SuggestionKind = WordOf<typeof SuggestionKindEnum>;

/** A moment in which an unknown voice speaks. */
export interface VoiceprintOccurrence {
  moment_id: number;
  /**
   * Not empty in mapped occurrences, but it may consist of spaces, since the mapper checks it
   * without trimming.
   */
  speaker_id: string;
  speaking_ms: number;
  segment_count: number;
  sample_text?: string;
  occurred_at?: string;
}

/** The suggested record. Which member is set depends on the kind of the suggestion. */
interface SuggestionPayload {
  relation?: {
    person_name: string;
    aliases: string[];
    roles: RelationRole[];
    reciprocal_roles: RelationRole[];
    description?: string;
    /** The id of a voiceprint that can be linked to the person. */
    source_voiceprint_feature_id?: string;
  };
  hotword?: { phrase: string; sources: WordOf<typeof HotwordSuggestionSource>[] };
  /**
   * The title is an empty string if the message has no content, so test for the member itself and
   * not for its title.
   */
  todo?: {
    title: string;
    content?: string;
    due_at?: string;
    assignee_display_name?: string;
    source_task?: SourceTask;
  };
  relation_edge?: { from_person_name: string; to_person_name: string; description?: string };
  schedule_event?: { title: string; notes?: string; start_at?: string; location?: string };
  /**
   * `suggested_display_name` may be empty. The title then comes from the speaker id of the first
   * occurrence, so the order of the occurrences matters.
   */
  voiceprint?: {
    suggested_display_name: string;
    speaker_subject: SpeakerSubjectName;
    merge_target_display_name?: string;
    suggested_relation_id?: string;
    suggested_relation_name?: string;
    /** Has at least one item. */
    occurrences: VoiceprintOccurrence[];
  };
  goal?: { title: string; description?: string };
}

/** A change to the user's data that the service suggests. */
export interface Suggestion extends SuggestionPayload {
  suggestion_id: string;
  kind: SuggestionKind;
  /**
   * Also serves as the title of a suggestion that has none of the payload members.
   */
  dedupe_key: string;
  score: number;
  mention_count: number;
  /**
   * Can be empty, because producers without a word are left out.
   */
  producers: WordOf<typeof SuggestionProducer>[];
  evidence: ProfileEvidence[];
  first_suggested_at?: string;
  updated_at?: string;
  etag: string;
  /**
   * Undefined if the service sends an action that has no word here. An unset action counts as a
   * creation instead.
   */
  action?: WordOf<typeof SuggestionAction>;
  /** The id of the existing record into which the suggestion would be merged. */
  target_resource_id?: string;
  /** Why the service thinks that the suggestion belongs to the existing record. */
  resolution_reason?: WordOf<typeof SuggestionResolutionReason>;
}

/**
 * Throws if an id is missing, and `mapOccurrence` runs for each item of a voiceprint, so one bad
 * occurrence rejects the whole suggestion.
 */
function mapOccurrence(occurrence: VoiceprintOccurrenceMessage): VoiceprintOccurrence {
  // A moment id of 0 counts as missing, just like an empty speaker id.
  if (!occurrence.momentId || !occurrence.speakerId)
    throw invalidReply('voiceprint occurrence moment_id/speaker_id are required');
  return {
    moment_id: toSafeInteger(occurrence.momentId, 'id'),
    speaker_id: occurrence.speakerId,
    speaking_ms: toSafeInteger(occurrence.speakingMs, 'voiceprint occurrence speaking_ms'),
    segment_count: occurrence.segmentCount,
    sample_text: occurrence.sampleText || undefined,
    occurred_at: timestampToIso(occurrence.occurredAt),
  };
}

function mapVoiceprint(payload: VoiceprintSuggestionPayload): SuggestionPayload['voiceprint'] {
  // Keeps the promise of the type that `occurrences` has at least one item, on which the title and
  // the description of a voiceprint rely.
  if (payload.occurrences.length === 0) throw invalidReply('voiceprint occurrences are required');
  return {
    suggested_display_name: payload.suggestedDisplayName,
    speaker_subject: speakerSubjectName(payload.speakerSubject),
    merge_target_display_name: payload.mergeTargetDisplayName || undefined,
    suggested_relation_id: payload.suggestedRelationId || undefined,
    suggested_relation_name: payload.suggestedRelationName || undefined,
    occurrences: payload.occurrences.map(mapOccurrence),
  };
}

/** Returns the sources of a suggested hotword. If the service names none, the source is derived from the producer. */
function hotwordSources({ producers }: SuggestionMessage, named: HotwordSuggestionSource[]) {
  // `enumWord` gives undefined for a value without a word, and `flatMap` with an empty array drops
  // it. If that leaves nothing, the result is the same as if no source had been named.
  const sources = named.flatMap((source) => enumWord(HotwordSuggestionSource, source) ?? []);
  if (sources.length > 0) return sources;
  // Only the first known producer decides. If `kg` comes first, the source is `knowledge_graph`;
  // if it comes second, or if there is no known producer, the source is `transcript`.
  const [producer] = knownProducers(producers);
  return [producer === 'kg' ? ('knowledge_graph' as const) : ('transcript' as const)];
}

/**
 * Keeps the order of the producers and drops those without a word. `hotwordSources` depends on
 * that order.
 */
const knownProducers = (producers: SuggestionProducer[]) =>
  producers.flatMap((producer) => enumWord(SuggestionProducer, producer) ?? []);

/**
 * Returns an object with at most one member, named after the payload case, which `mapSuggestion`
 * spreads into the result. It takes the whole message rather than just the payload because the
 * hotword case also needs the producers.
 */
function mapPayload(suggestion: SuggestionMessage): SuggestionPayload {
  const { payload } = suggestion;
  switch (payload.case) {
    case 'relation': {
      const { value } = payload;
      return {
        relation: {
          person_name: value.personName,
          aliases: value.aliases,
          roles: value.roles.map(mapRelationRole),
          reciprocal_roles: value.reciprocalRoles.map(mapRelationRole),
          description: value.description || undefined,
          source_voiceprint_feature_id: value.sourceVoiceprintFeatureId || undefined,
        },
      };
    }
    case 'hotword': {
      const { phrase, sources } = payload.value;
      return { hotword: { phrase, sources: hotwordSources(suggestion, sources) } };
    }
    case 'todo': {
      const { content, assigneeDisplayName } = payload.value;
      // The content is an optional message. Without it the title falls back to an empty string,
      // since the type requires one, and the other members taken from it have no value to convert.
      return {
        todo: {
          title: content?.title ?? '',
          content: content?.content || undefined,
          due_at: timestampToIso(content?.dueAt),
          assignee_display_name: assigneeDisplayName || undefined,
          source_task: mapSourceTask(content?.sourceTask),
        },
      };
    }
    case 'relationEdge': {
      const { fromPersonName, toPersonName, description } = payload.value;
      return {
        relation_edge: {
          from_person_name: fromPersonName,
          to_person_name: toPersonName,
          description: description || undefined,
        },
      };
    }
    case 'scheduleEvent': {
      const { content } = payload.value;
      return {
        schedule_event: {
          title: content?.title ?? '',
          notes: content?.notes || undefined,
          start_at: timestampToIso(content?.startAt),
          location: content?.location || undefined,
        },
      };
    }
    case 'voiceprint':
      return { voiceprint: mapVoiceprint(payload.value) };
    case 'goal': {
      const { content } = payload.value;
      return {
        goal: { title: content?.title ?? '', description: content?.description || undefined },
      };
    }
    // A payload that is unset or of another case doesn't fail. The suggestion keeps its shared
    // members and is shown under its `dedupe_key`.
    default:
      return {};
  }
}

/**
 * Throws instead of returning a partial record if the id is empty or the kind has no word. Errors
 * from the payload mappers pass through as well, so a caller that maps a list has to expect that
 * one item can fail it.
 */
export function mapSuggestion(suggestion: SuggestionMessage): Suggestion {
  const kind = enumWord(SuggestionKindEnum, suggestion.kind);
  if (!suggestion.suggestionId || !kind) throw invalidReply('suggestion is required');
  return {
    suggestion_id: suggestion.suggestionId,
    kind,
    dedupe_key: suggestion.dedupeKey,
    score: suggestion.score,
    mention_count: suggestion.mentionCount,
    producers: knownProducers(suggestion.producers),
    evidence: suggestion.evidence.map(mapEvidenceRef),
    first_suggested_at: timestampToIso(suggestion.firstSuggestedAt),
    updated_at: timestampToIso(suggestion.updatedAt),
    etag: suggestion.etag,
    // Older services don't send an action. Their suggestions always create something new.
    action: enumWord(SuggestionAction, suggestion.action || SuggestionAction.CREATE),
    target_resource_id: suggestion.targetResourceId || undefined,
    resolution_reason: enumWord(SuggestionResolutionReason, suggestion.resolutionReason),
    ...mapPayload(suggestion),
  };
}

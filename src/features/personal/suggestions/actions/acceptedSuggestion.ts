import { mapProfileRelation, type ProfileRelation } from '#models/people/relation.ts';
import { type HotwordRecord, mapHotword } from '#models/speakers/hotword.ts';
import { parseVoiceprint, type Voiceprint } from '#models/speakers/voiceprint.ts';
import {
  parseVoiceprintHistoryReconciliation,
  type VoiceprintHistoryReconciliation,
} from '#models/speakers/voiceprintHistory.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type AcceptedSuggestion as AcceptedSuggestionMessage,
  type SkippedSuggestion as SkippedSuggestionMessage,
  SuggestionSkipReason,
} from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import { mapTodo, type Todo } from '../../todos/todo.ts';

/** An accepted suggestion, with the records that the service has created from it. */
export interface AcceptedSuggestion {
  suggestion_id: string;
  relation?: ProfileRelation;
  hotword?: HotwordRecord;
  todo?: Todo;
  voiceprint?: Voiceprint;
  /** Hotwords that the service has created in addition to the suggested record. */
  created_hotwords: HotwordRecord[];
  /** The voiceprint that was linked to the new person. */
  linked_voiceprint?: Voiceprint;
  /**
   * Set from the reply, or from the finished registration if the voiceprint was created by a job.
   */
  voiceprint_history_reconciliation?: VoiceprintHistoryReconciliation;
}

/** Why the service has not accepted a suggestion. */
export type SkipReason = WordOf<typeof SuggestionSkipReason> | 'unknown';

export interface SkippedSuggestion {
  suggestion_id: string;
  reason: SkipReason;
}

/**
 * The message holds at most one created record. The result therefore has one field or none, and an
 * unset case gives an empty object, which adds nothing when it is spread.
 */
function mapCreated({ created }: AcceptedSuggestionMessage): Partial<AcceptedSuggestion> {
  switch (created.case) {
    case 'relation':
      return { relation: mapProfileRelation(created.value) };
    case 'hotword':
      return { hotword: mapHotword(created.value) };
    case 'todo':
      return { todo: mapTodo(created.value) };
    case 'voiceprint':
      return { voiceprint: parseVoiceprint(created.value) };
    default:
      return {};
  }
}

/**
 * `&&` passes an absent part on as undefined, so the parsers only see messages that exist.
 */
export const mapAcceptedSuggestion = (accepted: AcceptedSuggestionMessage): AcceptedSuggestion => ({
  suggestion_id: accepted.suggestionId,
  ...mapCreated(accepted),
  created_hotwords: accepted.createdHotwords.map(mapHotword),
  linked_voiceprint: accepted.linkedVoiceprint && parseVoiceprint(accepted.linkedVoiceprint),
  voiceprint_history_reconciliation:
    accepted.voiceprintHistoryReconciliation &&
    parseVoiceprintHistoryReconciliation(accepted.voiceprintHistoryReconciliation),
});

/**
 * A reason for which `enumWord` finds no word becomes `unknown`. The same word is used when
 * waiting for a voiceprint job fails.
 */
export const mapSkippedSuggestion = (skipped: SkippedSuggestionMessage): SkippedSuggestion => ({
  suggestion_id: skipped.suggestionId,
  reason: enumWord(SuggestionSkipReason, skipped.reason) ?? 'unknown',
});

import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import type { GetConversationCompositionResponse } from '#schema/vorlane/profile/v1/conversation_composition_pb.ts';
import { ConversationFunction as ConversationFunctionEnum } from '#schema/vorlane/profile/v1/conversation_function_pb.ts';
import { invalidReply, timestampToIso, toSafeInteger } from '#transport/calls/replyChecks.ts';
import { mapServiceWarnings, type MomentWarning } from '#transport/failures/errorDetail.ts';

/** The purpose of a part of a conversation, such as a decision or an exploration. */
export type ConversationFunction = WordOf<typeof ConversationFunctionEnum>;

/** The shares of the different purposes in the user's conversations of one month. */
export interface ConversationComposition {
  window_started_at?: string;
  window_ended_at?: string;
  function_shares: { function: ConversationFunction; percent: number; duration_ms: number }[];
  /** The total duration to which the percentages refer. */
  expression_duration_ms: number;
  generated_at?: string;
  warnings: MomentWarning[];
}

export function requireConversationFunction(value: ConversationFunctionEnum): ConversationFunction {
  const word = enumWord(ConversationFunctionEnum, value);
  if (!word) throw invalidReply(`conversation function ${value} is required`);
  return word;
}

/** Returns null if there is no data for the month. */
export const mapConversationComposition = ({
  composition,
  generatedAt,
  warnings,
}: GetConversationCompositionResponse): ConversationComposition | null =>
  composition
    ? {
        window_started_at: timestampToIso(composition.windowStartedAt),
        window_ended_at: timestampToIso(composition.windowEndedAt),
        function_shares: composition.functionShares.map((share) => ({
          function: requireConversationFunction(share.function),
          percent: share.percent,
          duration_ms: toSafeInteger(share.durationMs, 'conversation duration_ms'),
        })),
        expression_duration_ms: toSafeInteger(
          composition.expressionDurationMs,
          'expression_duration_ms',
        ),
        generated_at: timestampToIso(generatedAt),
        warnings: mapServiceWarnings(warnings),
      }
    : null;

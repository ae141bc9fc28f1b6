/*
 * Splits the speaking time of a month among conversation functions. `get` fetches the lines of the
 * month in the user's time zone, drops those without a duration, and lets `sharesOf` classify each
 * remaining line by its text and add up the time for each function. The counts and the total
 * duration come from the same filtered lines, so they match the shares.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  GetConversationCompositionRequestSchema,
  GetConversationCompositionResponseSchema,
} from '#schema/vorlane/profile/v1/conversation_composition_pb.ts';
import { ConversationFunction } from '#schema/vorlane/profile/v1/conversation_function_pb.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { yieldRegularly } from '../core/patience.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { dayFormatter } from './dayFormatter.ts';
import { type Line, linesOfTime, spokenMs, countConversations } from './spokenLines.ts';

const { INFORMATION_ORGANIZATION, EXPLORATION, DECISION, ACTION, RELATIONSHIP_EMOTION } =
  ConversationFunction;

/** Patterns that show the function of a line, such as a decision, in English and Chinese. The first match counts. */
const signs: [ConversationFunction, RegExp][] = [
  [
    RELATIONSHIP_EMOTION,
    /\b(thank|sorry|love|glad|friend|trust|worr|apologi|miss you)|谢|抱歉|开心/i,
  ],
  [
    ACTION,
    /\b(I will|I’ll|we will|let me|send|bring|by (mon|tues|wednes|thurs|fri)day)\b|我来|我带|我去|负责/i,
  ],
  [DECISION, /\b(decide|agree|settled|instead|rather|then we|you are right)\b|就这么定|决定/i],
  [EXPLORATION, /[?？]|\b(what if|maybe|imagine|could we|idea)\b|要不要/i],
];

/**
 * The order of `signs` decides between several matches: "Thank you, let me send it" fits both of
 * the first two patterns and counts as RELATIONSHIP_EMOTION. A line that fits none counts as
 * INFORMATION_ORGANIZATION.
 */
const functionOf = (text: string): ConversationFunction =>
  signs.find(([, sign]) => sign.test(text))?.[0] ?? INFORMATION_ORGANIZATION;

/** Returns how much of the speaking time belongs to each function, largest share first. */
async function sharesOf(lines: readonly Line[]) {
  // The caller must pass at least one line with a positive duration, because every share is
  // divided by this total.
  const total = spokenMs(lines);
  const spentOn = new Map<ConversationFunction, number>();
  const nextTurn = yieldRegularly();
  for (const { text, durationMs } of lines) {
    const name = functionOf(text);
    spentOn.set(name, (spentOn.get(name) ?? 0) + durationMs);
    await nextTurn();
  }
  return [...spentOn]
    .map(([name, durationMs]) => {
      // Rounds to one decimal: 1000 ms of 3000 ms gives 333.3, then 333, then 33.3. Each share is
      // rounded by itself, so three equal shares add up to 99.9.
      const percent = Math.round((1000 * durationMs) / total) / 10;
      return { function: name, percent, durationMs: BigInt(durationMs) };
    })
    .sort((one, other) => other.percent - one.percent);
}

/** Handles requests for how much of a month's conversations was spent on decisions, actions and the like. */
export const composition: Controller = ({ collections }) => {
  async function get(call: ApiRequest) {
    const { month, timeZone } = read(GetConversationCompositionRequestSchema, call);
    const all = await linesOfTime(collections, call.uid, month, dayFormatter(timeZone));
    const lines = all.filter(({ durationMs }) => durationMs > 0);
    // A month without timed lines gets no composition at all, which also keeps `sharesOf` from
    // dividing by zero.
    return reply(GetConversationCompositionResponseSchema, {
      composition:
        lines.length > 0
          ? {
              functionShares: await sharesOf(lines),
              totalConversationCount: countConversations(lines),
              expressionDurationMs: BigInt(spokenMs(lines)),
            }
          : undefined,
      generatedAt: timestampNow(),
    });
  }
  return { calls: [['GET', '/profile/conversation-composition', 'user', get]] };
};

/*
 * Answers the growth calls with fixed levels and a feedback reply without content; only the
 * referral code depends on the user. No XP is counted, so the whole 100 of the second level remain
 * to be earned.
 */
import { ListGrowthFeedbackResponseSchema } from '#schema/vorlane/growth/v1/feedback_pb.ts';
import { GetGrowthHomeResponseSchema } from '#schema/vorlane/growth/v1/home_pb.ts';
import type { Family } from './ground/calls.ts';
import type { Asked } from './ground/asked.ts';
import { reply } from './ground/messages.ts';

const levels = [
  { level: 1, name: 'Listener', requiredXp: 0n, active: true },
  { level: 2, name: 'Storyteller', requiredXp: 100n, active: true },
];

/** The growth programme, in which everybody stands at the beginning. */
export const growth: Family = ({ state }) => {
  function home({ uid, headers }: Asked) {
    // Derived from the uid and the stored signing secret, so each request gives the same code and
    // none has to be stored. The prefix keeps it apart from signatures of other texts.
    const referralCode = state.sign(`referral ${uid}`).slice(0, 12);
    return reply(GetGrowthHomeResponseSchema, {
      home: {
        programId: 'local',
        level: { current: levels[0], next: levels[1], xpToNext: levels[1]!.requiredXp },
        levels,
        referral: {
          referralCode,
          referralUrl: `http://${headers.host}/invite?referral_code=${referralCode}`,
        },
      },
    });
  }

  return {
    calls: [
      ['GET', '/growth/home', 'user', home],
      ['GET', '/growth/feedback', 'user', () => reply(ListGrowthFeedbackResponseSchema)],
    ],
  };
};

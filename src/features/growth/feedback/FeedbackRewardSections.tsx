/*
 * Lists the rewards that come with a feedback message in two groups: those unlocked automatically
 * and those that the user must claim. `feedbackRewards` sorts them using the growth state, which
 * comes from the parent or from a request of its own.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { RewardClaimRecord } from '#models/growth/rewardClaim.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { growthApi } from '../api.ts';
import type { GrowthHome } from '../home.ts';
import { feedbackRewards } from './feedbackRewards.ts';
import type { GrowthFeedbackRecord } from './records.ts';

interface RewardSectionProps {
  /**
   * Also the last part of the translation key, so each value needs a text under
   * `rewardExperience`.
   */
  title: 'automaticallyUnlocked' | 'claimRequired';
  claims: RewardClaimRecord[];
}

function RewardSection({ title, claims }: RewardSectionProps) {
  const { t } = useTranslation();
  // Without claims, the heading is left out too.
  if (claims.length === 0) return null;
  return (
    <section className="grid gap-0.5 text-sm">
      <h3 className="text-xs text-muted">{t(`rewardExperience.${title}`)}</h3>
      <ul>
        {claims.map(({ reward_claim_id, reward }) => (
          <li key={reward_claim_id} className="font-medium wrap-anywhere">
            {reward.name}
          </li>
        ))}
      </ul>
    </section>
  );
}

interface FeedbackRewardSectionsProps {
  feedback: GrowthFeedbackRecord;
  home?: GrowthHome;
}

/** Lists the rewards of a new level. If `home` is missing, it is loaded. */
export function FeedbackRewardSections({ feedback, home }: FeedbackRewardSectionsProps) {
  // The id serves as the key for loading. It is undefined if the parent has passed `home`, so no
  // request is needed then.
  const missing = home ? undefined : feedback.feedback_id;
  const { value: loaded } = useLoaded(missing, () => growthApi.getGrowthHome());
  // Until the request has finished, both values may be undefined, and `feedbackRewards` has to
  // work without them.
  const { automatic, claimable } = feedbackRewards(feedback, home ?? loaded);
  return (
    <>
      <RewardSection title="automaticallyUnlocked" claims={automatic} />
      <RewardSection title="claimRequired" claims={claimable} />
    </>
  );
}

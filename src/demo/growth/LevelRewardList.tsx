/*
 * Lists the rewards of one level, each with its picture, name and state. A reward that can be
 * claimed gets a button, which reports the claim's id to the parent, and the others get a status
 * text. The list keeps no state: the outcome of a claim shows up when the parent passes new props.
 */
import type { GrowthActionToken } from '#features/growth/growthAction.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import {
  type LevelRewardItem,
  levelRewardItems,
} from '#features/growth/levels/levelRewardItems.ts';
import { formatDate } from '#i18n/dates.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { GiftIcon } from '#ui/icons/icons.ts';

interface LevelRewardListProps {
  home: GrowthHome;
  level: number;
  /**
   * Undefined while nothing is running. During a claim it equals the id of that claim.
   */
  action: GrowthActionToken;
  onClaim: (rewardClaimId: string) => void;
}

/**
 * A claim's own status takes precedence over the level. Without a claim the level decides, and the
 * user's current level counts as unlocked: at level 3, a reward of level 3 is unlocked and one of
 * level 4 is locked.
 */
function statusOf(t: Translate, { claim, level }: LevelRewardItem, current: number): string {
  if (claim) return t(`growth.rewardStatus.${claim.status ?? 'unspecified'}`);
  return t(level <= current ? 'growth.rewardUnlocked' : 'growth.rewardLocked');
}

export function LevelRewardList({ home, level, action, onClaim }: LevelRewardListProps) {
  const { t } = useTranslation();
  // The level the user has reached, in contrast to `level`, whose rewards are listed.
  const current = home.level.current.level;
  const items = levelRewardItems(home, level);
  return (
    <section className="grid gap-3 text-sm">
      <h3 className="flex items-center gap-2 font-semibold">
        <GiftIcon size={16} className="text-accent" />
        {t('growth.rewards')}
      </h3>
      {items.length === 0 && <EmptyState compact title={t('growth.rewardsEmpty')} />}
      <ul className="grid gap-3">
        {items.map((item) => {
          const { reward, claim } = item;
          // Decides both the picture and its size, so the two must be changed together.
          const isCard = reward.type === 'theme_grant';
          // False without a claim. Since this is a constant, TypeScript also knows in the button
          // branch that `claim` is defined.
          const isClaimable = claim?.status === 'claimable';
          // The row is dimmed only if the level is out of reach and there is no claim, so an
          // existing claim keeps its full colour. While one claim is running, its button shows the
          // loading state and the buttons of the other claims are disabled, which allows one claim
          // at a time.
          return (
            <li
              key={claim?.reward_claim_id ?? reward.reward_id}
              data-type={reward.type}
              data-locked={(!claim && level > current) || undefined}
              className="flex items-center gap-3 data-locked:opacity-60"
            >
              <img
                src={`/images/rewards/${isCard ? 'card-skin' : 'gift-mint'}.webp`}
                width={isCard ? 1536 : 512}
                height={isCard ? 968 : 512}
                alt=""
                className="h-14 w-20 object-contain"
              />
              <div className="min-w-0 flex-1">
                <p className="text-xs text-muted">
                  {isClaimable
                    ? t('growth.rewardStatus.claimable')
                    : t('growth.levelReward', { level })}
                </p>
                <p className="font-medium wrap-anywhere">{reward.name}</p>
                {claim?.claim_deadline && (
                  <time className="text-xs text-muted">{formatDate(claim.claim_deadline)}</time>
                )}
              </div>
              <div className="grid justify-items-end gap-1">
                <span className="text-xs text-faint">Lv.{level}</span>
                {isClaimable ? (
                  <Button
                    size="sm"
                    disabled={action !== undefined && action !== claim.reward_claim_id}
                    loading={action === claim.reward_claim_id}
                    onClick={() => onClaim(claim.reward_claim_id)}
                  >
                    {t('growth.claim')}
                  </Button>
                ) : (
                  <span className="text-xs text-muted">{statusOf(t, item, current)}</span>
                )}
              </div>
            </li>
          );
        })}
      </ul>
    </section>
  );
}

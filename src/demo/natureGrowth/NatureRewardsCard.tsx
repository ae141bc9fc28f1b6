/*
 * Picks a few rewards from home and lists them with an icon, a status and either a claim button or
 * the level. nearestRewards gathers the items of all levels, sorts them and cuts the list, and the
 * card then renders the result in that order. A click passes the id of the claim to onClaim. The
 * list is computed again on each render, so a reward that has just been claimed loses its place at
 * the front and may drop out.
 */
import type { GrowthCentreProps } from '#features/growth/growthCentre.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import {
  type LevelRewardItem,
  levelRewardItems,
} from '#features/growth/levels/levelRewardItems.ts';
import { type Translate, useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon, ChevronRightIcon, GiftIcon, PaletteIcon } from '#ui/icons/icons.ts';
import { natureCopy } from './natureCopy.ts';

/**
 * While a claim runs, action holds its reward_claim_id. The button with that id shows the loading
 * state, and any other action in progress disables the button, so the user cannot start a second
 * one from here meanwhile.
 */
interface NatureRewardsCardProps extends Pick<GrowthCentreProps, 'action' | 'onClaim'> {
  home: GrowthHome;
  /** Opens the list with the rewards of all levels. */
  onAll: () => void;
}

const mostShown = 3;

/**
 * An item without a claim gives undefined here and so counts as not claimable.
 */
const isClaimable = ({ claim }: LevelRewardItem): boolean => claim?.status === 'claimable';

/** Returns up to three rewards: first those that the user can claim, then those of the lowest levels. */
function nearestRewards(home: GrowthHome): LevelRewardItem[] {
  // Levels are taken from the claims as well as from the level rewards, because a level may occur
  // in only one of them. The set keeps each level once, otherwise its items would be listed twice:
  // claims of level 2 and bindings of levels 2 and 3 give just 2 and 3.
  const levels = new Set([...home.rewards, ...home.level_rewards].map(({ level }) => level));
  // The first difference puts claimable items in front. It is 0 when both items are alike, and
  // then the lower level decides. For items of levels 2, 3 and 4 of which only the last is
  // claimable, the order is 4, 2, 3. The cut must come after the sorting, or a claimable reward of
  // a high level could be lost.
  return [...levels]
    .flatMap((level) => levelRewardItems(home, level))
    .toSorted(
      (one, other) =>
        Number(isClaimable(other)) - Number(isClaimable(one)) || one.level - other.level,
    )
    .slice(0, mostShown);
}

/**
 * A claim shows its own status, and 'unspecified' if it has none. Without a claim, the text names
 * the level that brings the reward.
 */
const statusOf = (t: Translate, { claim, level }: LevelRewardItem): string =>
  claim
    ? t(`growth.rewardStatus.${claim.status ?? 'unspecified'}`)
    : t('growth.levelReward', { level });

/**
 * Every type other than 'theme_grant', including a missing one, gets the gift icon.
 */
const NatureRewardIcon = ({ type }: { type: LevelRewardItem['reward']['type'] }) =>
  type === 'theme_grant' ? <PaletteIcon size={18} /> : <GiftIcon size={18} />;

/** Shows up to three rewards that the user can claim now or will get next. */
export function NatureRewardsCard({ home, action, onClaim, onAll }: NatureRewardsCardProps) {
  const { t } = useTranslation();
  const items = nearestRewards(home);
  return (
    <section className="vl-card vl-nature-card">
      <header>
        <h2>
          <GiftIcon size={18} className="text-warn" />
          {natureCopy.rewardsTitle}
        </h2>
        <Button variant="link" size="sm" onClick={onAll}>
          {natureCopy.benefits}
          <ChevronRightIcon size={14} />
        </Button>
      </header>
      {items.length === 0 && (
        <p className="text-sm text-muted">{t('rewardExperience.noRewards')}</p>
      )}
      <ul className="grid gap-3">
        {items.map((item) => {
          const { reward, claim, level } = item;
          // A reward with a claim is not locked, whatever its level. Without a claim, it is locked
          // only above the user's level: at level 3, a reward of level 4 is dimmed and one of
          // level 3 is not.
          const isLocked = !claim && level > home.level.current.level;
          return (
            <li
              key={`${level} ${reward.reward_id}`}
              data-locked={isLocked || undefined}
              data-claimable={isClaimable(item) || undefined}
              className="flex items-center gap-3 data-claimable:font-medium data-locked:opacity-70"
            >
              <span className="grid size-10 shrink-0 place-items-center rounded-md bg-accent-soft text-accent">
                <NatureRewardIcon type={reward.type} />
              </span>
              <span className="grid min-w-0 flex-1">
                <span className="wrap-anywhere">{reward.name}</span>
                <span className="text-xs text-muted">{statusOf(t, item)}</span>
              </span>
              {claim && isClaimable(item) ? (
                <Button
                  size="sm"
                  loading={action === claim.reward_claim_id}
                  disabled={action !== undefined && action !== claim.reward_claim_id}
                  onClick={() => onClaim(claim.reward_claim_id)}
                >
                  {t('growth.claim')}
                  <ArrowRightIcon size={14} />
                </Button>
              ) : (
                <span className="text-xs text-muted">Lv.{level}</span>
              )}
            </li>
          );
        })}
      </ul>
    </section>
  );
}

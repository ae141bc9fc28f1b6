/*
 * Renders one reward of a level as a list row with picture, name, optional amount and an end part.
 * The end part follows the claim if there is one, and otherwise the state of the level. Claiming
 * isn't done here: the button passes the claim's id to `onClaim`, and `action` comes back as a
 * prop to show which claim is running.
 */
import { useSyncExternalStore } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { followClock } from '#ui/environment/followClock.ts';
import { CheckIcon, LockIcon } from '#ui/icons/icons.ts';
import { type GrowthActionToken, isOtherRunning } from '../growthAction.ts';
import { canClaim, type LevelRewardItem } from './levelRewardItems.ts';
import { rewardArt, rewardValue } from './rewardLook.ts';
import type { LevelState } from './shownLevels.ts';

interface LevelRewardRowProps {
  item: LevelRewardItem;
  state: LevelState;
  action: GrowthActionToken;
  onClaim: (rewardClaimId: string) => void;
}

function RewardArt({ art }: { art: ReturnType<typeof rewardArt> }) {
  // Only the skin has a file name that differs from its art name, and a picture that isn't square.
  // The numbers give the browser the proportions; the classes set the displayed size.
  const [name, width, height] = art === 'skin' ? ['card-skin', 1536, 968] : [art, 512, 512];
  return (
    <img
      src={`/images/rewards/${name}.webp`}
      width={width}
      height={height}
      alt=""
      className="h-11 w-16 rounded-sm object-contain"
    />
  );
}

/** Shows the status of a reward, or the button that claims it. */
function RewardEnd({ item, state, action, onClaim }: LevelRewardRowProps) {
  const { t } = useTranslation();
  const { level, claim } = item;
  // Reads the deadline again when the clock notifies, so the button can disappear while the page
  // stays open. The snapshot is a boolean, so the row renders again only when the answer changes.
  const isClaimable = useSyncExternalStore(followClock, () => canClaim(item));
  if (claim && isClaimable)
    return (
      <Button
        size="sm"
        disabled={isOtherRunning(action, claim.reward_claim_id)}
        loading={action === claim.reward_claim_id}
        onClick={() => onClaim(claim.reward_claim_id)}
      >
        {t('growth.claim')}
      </Button>
    );
  // Must come after the button: a claim that is still `claimable` here has failed `canClaim`,
  // which means that its deadline has passed.
  if (claim?.status === 'claimable')
    return <span className="text-muted">{t('growth.taskStatus.expired')}</span>;
  if (claim?.status === 'granted' || claim?.status === 'fulfilled')
    return (
      <span className="flex items-center gap-1 text-accent">
        <CheckIcon size={14} />
        {t('growthCenter.claimed')}
      </span>
    );
  // Catches the remaining statuses, including a missing one, which uses the key for `unspecified`.
  if (claim)
    return (
      <span className="text-muted">
        {t(`growth.rewardStatus.${claim.status ?? 'unspecified'}`)}
      </span>
    );
  // From here on there is no claim, so the state of the level decides.
  if (state !== 'locked') return <span className="text-muted">{t('growth.rewardUnlocked')}</span>;
  return (
    <span className="flex items-center gap-1 text-faint">
      <LockIcon size={13} />
      Lv.{level}
    </span>
  );
}

export function LevelRewardRow(props: LevelRewardRowProps) {
  const { reward } = props.item;
  const value = rewardValue(reward.specification);
  return (
    <li className="flex flex-wrap items-center gap-3 text-sm">
      <RewardArt art={rewardArt(reward.specification)} />
      <div className="min-w-0 flex-1 basis-[6rem]">
        <p className="font-medium wrap-anywhere">
          {reward.name}
          {value && <span className="ml-2 text-muted">{value}</span>}
        </p>
        {props.state === 'locked' && reward.description && (
          <p className="text-xs text-muted">{reward.description}</p>
        )}
      </div>
      <RewardEnd {...props} />
    </li>
  );
}

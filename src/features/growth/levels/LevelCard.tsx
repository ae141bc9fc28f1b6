/*
 * Shows one level at a time, with its state, progress and rewards, and lets the user step through
 * the active levels. The card holds just the number of the chosen level. The shown level, its
 * state and its rewards are worked out from `home` on each render, so new data appears without
 * resetting the choice. The state (current, reached or locked) then decides what the chip, the
 * foot and the reward summary say.
 */
import { useId, useState, useSyncExternalStore } from 'react';
import { clamp } from '#base/clamp.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Trans } from '#i18n/Trans.tsx';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { followClock } from '#ui/environment/followClock.ts';
import { CheckIcon, ChevronLeftIcon, ChevronRightIcon, LockIcon } from '#ui/icons/icons.ts';
import type { GrowthActionToken } from '../growthAction.ts';
import { GrowthBar } from '../GrowthBar.tsx';
import type { GrowthHome } from '../home.ts';
import { percentOf } from '../percentOf.ts';
import { LevelEmblem } from './LevelEmblem.tsx';
import { canClaim, type LevelRewardItem, levelRewardItems } from './levelRewardItems.ts';
import { LevelRewardRow } from './LevelRewardRow.tsx';
import { LevelUnlockHint } from './LevelUnlockHint.tsx';
import { activeLevels, levelState, type LevelState } from './shownLevels.ts';

interface LevelCardProps {
  home: GrowthHome;
  /** The level that is shown first. By default, this is the user's own level. */
  initialLevel?: number;
  /** Size of the badge in pixels. */
  emblem: number;
  /**
   * Passed through to the reward rows unchanged, as is `onClaim`.
   */
  action: GrowthActionToken;
  onClaim: (rewardClaimId: string) => void;
}

function StateChip({ state }: { state: LevelState }) {
  const { t } = useTranslation();
  // The current level stands out by its tone and has no icon. The other two states share one
  // neutral layout and differ in icon and text.
  if (state === 'current') return <Badge tone="accent">{t('growthCenter.stateCurrent')}</Badge>;
  const Icon = state === 'reached' ? CheckIcon : LockIcon;
  return (
    <Badge>
      <span className="flex items-center gap-1">
        <Icon size={12} />
        {t(state === 'reached' ? 'growthCenter.stateReached' : 'growthCenter.stateLocked')}
      </span>
    </Badge>
  );
}

interface LevelFootProps {
  home: GrowthHome;
  /**
   * The points at which the shown level starts, not those of the next level.
   */
  required: number;
  state: LevelState;
  onBack: () => void;
}

/** Shows the progress towards the next level, or towards the shown level if it is still locked. */
function LevelFoot({ home: { level }, required, state, onBack }: LevelFootProps) {
  const { t } = useTranslation();
  const { current, next, total_xp: xp } = level;
  const strong = {
    b: <b className="font-semibold text-ink" />,
    em: <em className="text-accent not-italic" />,
  };
  // Used for reached and locked levels. The current level has no need of a way back.
  const back = (
    <Button variant="link" size="sm" onClick={onBack}>
      {t('growthCenter.backToCurrent', { level: current.level })}
    </Button>
  );
  // This has to come first, because the code at the end reads `next!` for a current level and
  // relies on a next level being there.
  if (state === 'current' && !next)
    return <p className="text-sm text-muted">{t('growthCenter.maxLevel')}</p>;
  // A reached level has no progress left to show, so the points it required are enough.
  if (state === 'reached')
    return (
      <div className="flex flex-wrap items-center justify-between gap-2 text-sm text-muted">
        {t('growthCenter.reachedAt', { xp: required })}
        {back}
      </div>
    );
  // From here on, the state is either locked or current with a next level.
  const isLocked = state === 'locked';
  // A locked level measures all points against its own requirement, while the current level uses
  // the percentage from the service. With 300 points and a locked level at 1200, the text gets 300
  // and 1200, even if the next level starts at 500.
  return (
    <div className="grid gap-2 text-sm text-muted">
      <GrowthBar percent={isLocked ? percentOf(xp, required) : level.progress_percent} />
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-1">
        <span>
          <Trans
            i18nKey={isLocked ? 'growthCenter.xpOfUnlock' : 'growthCenter.xpOf'}
            values={{ xp, target: isLocked ? required : next!.required_xp }}
            components={strong}
          />
        </span>
        {isLocked ? (
          back
        ) : (
          <span>
            <Trans
              i18nKey="growthCenter.upgradeHint"
              values={{ xp: level.xp_to_next, level: next!.level }}
              components={strong}
            />
          </span>
        )}
      </div>
    </div>
  );
}

/** Summarizes the rewards of a level, for example how many can be claimed. */
function RewardsMeta({
  items,
  state,
  level,
}: {
  items: LevelRewardItem[];
  state: LevelState;
  level: number;
}) {
  const { t } = useTranslation();
  // Whether a reward can be claimed may change as time passes, so the count follows the clock. The
  // snapshot is a number on purpose: a filtered array would be a new object on each read and make
  // React render again and again. As a hook, this must also stay above the early returns.
  const claimable = useSyncExternalStore(followClock, () => items.filter(canClaim).length);
  // Both statuses count as received. Rewards without a claim are left out.
  const granted = items.filter(
    ({ claim }) => claim?.status === 'granted' || claim?.status === 'fulfilled',
  );
  // The order of the checks matters: an empty list wins over the state, and the count of claimable
  // rewards matters just for the current level.
  if (items.length === 0) return t('growthCenter.rewardsEmpty');
  if (state === 'reached') return t('growthCenter.rewardsGranted', { count: granted.length });
  if (state === 'locked') return t('growthCenter.rewardsAuto', { level });
  // With three rewards of which none can be claimed, the text gives the total of 3. Once one can
  // be claimed, the marked text below gives 1 instead.
  if (claimable === 0) return t('growthCenter.rewardsCount', { count: items.length });
  return (
    <span className="flex items-center gap-1.5">
      <span aria-hidden className="size-1.5 rounded-full bg-danger" />
      {t('growthCenter.rewardsClaimable', { count: claimable })}
    </span>
  );
}

/** Shows a level with its rewards and the points that it requires. The user can switch to other levels. */
export function LevelCard({ home, initialLevel, emblem, action, onClaim }: LevelCardProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const levels = activeLevels(home);
  const { current } = home.level;
  // Takes the range from the ends of the list, so it relies on activeLevels returning the levels
  // in ascending order. Without active levels, both ends are 1.
  const [first, last] = [levels[0]?.level ?? 1, levels.at(-1)?.level ?? 1];
  // Runs on the first render only, so a later change of `initialLevel` has no effect while the
  // card stays mounted. With levels 1 to 5, an initial level of 9 becomes 5.
  const [chosen, setChosen] = useState(() => clamp(initialLevel ?? current.level, first, last));
  // The chosen number may have no active level, for example after a gap in the numbering or new
  // data. The user's own level then takes its place.
  const shown = levels.find(({ level }) => level === chosen) ?? current;
  // Is -1 if the fallback above isn't an entry of the list itself, since indexOf compares objects
  // by identity.
  const levelIndex = levels.indexOf(shown);
  const state = levelState(shown.level, current.level);
  const items = levelRewardItems(home, shown.level);
  // Builds one arrow button for a position in the list. An index past either end finds no level
  // and disables it. The check for a negative `levelIndex` is needed as well: from -1, the next
  // position would be 0, and the button would jump to the first level.
  const step = (label: string, to: number, Icon: typeof ChevronLeftIcon) => (
    <IconButton
      aria-label={label}
      disabled={levelIndex < 0 || !levels[to]}
      className="vl-reach grid size-8 place-items-center rounded-md text-muted hover:bg-surface hover:text-ink disabled:text-line-strong"
      onClick={() => setChosen(levels[to]!.level)}
    >
      <Icon size={18} />
    </IconButton>
  );

  // The section takes its accessible name from the rewards heading through `titleId`. Rows are
  // keyed by claim id where a claim exists, because the reward id alone needn't tell two claims
  // apart.
  return (
    <section aria-labelledby={titleId} className="grid gap-5">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <StateChip state={state} />
        <fieldset
          aria-label={t('growthCenter.switchLevel')}
          className="flex items-center gap-1 text-xs text-muted tabular-nums"
        >
          {step(t('growthCenter.prevLevel'), levelIndex - 1, ChevronLeftIcon)}
          <span aria-live="polite">
            {t('growthCenter.levelOf', { level: shown.level, total: levels.length })}
          </span>
          {step(t('growthCenter.nextLevel'), levelIndex + 1, ChevronRightIcon)}
        </fieldset>
      </div>
      <div className="flex items-center gap-4">
        <LevelEmblem level={shown.level} size={emblem} />
        <div className="grid min-w-0 gap-1">
          <span className="text-xs font-semibold text-accent">LV.{shown.level}</span>
          <h3 className="text-xl font-semibold wrap-anywhere">{shown.name}</h3>
          {shown.description && <p className="text-sm text-muted">{shown.description}</p>}
          {state === 'locked' && <LevelUnlockHint home={home} required={shown.required_xp} />}
        </div>
      </div>
      <LevelFoot
        home={home}
        required={shown.required_xp}
        state={state}
        onBack={() => setChosen(current.level)}
      />
      <div className="grid gap-3 border-t border-line pt-4">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <h4 id={titleId} className="text-sm font-semibold">
            {t('growthCenter.levelRewards', { level: shown.level })}
          </h4>
          <span className="text-xs text-muted">
            <RewardsMeta items={items} state={state} level={shown.level} />
          </span>
        </div>
        {items.length > 0 && (
          <ul className="grid gap-3">
            {items.map((item) => (
              <LevelRewardRow
                key={item.claim?.reward_claim_id ?? item.reward.reward_id}
                item={item}
                state={state}
                action={action}
                onClaim={onClaim}
              />
            ))}
          </ul>
        )}
      </div>
    </section>
  );
}

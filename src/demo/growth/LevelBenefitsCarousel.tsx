/*
 * Lets the user browse the active levels, with a strip of level buttons between two arrows and the
 * rewards of the chosen level below. Arrows and strip set the same selection, from which the shown
 * level, the pressed button and the reward list follow. Claims are passed on to the parent.
 */
import { useEffect, useRef, useState } from 'react';
import type { GrowthActionToken } from '#features/growth/growthAction.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { activeLevels } from '#features/growth/levels/shownLevels.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { LevelRewardList } from './LevelRewardList.tsx';

interface LevelBenefitsCarouselProps {
  home: GrowthHome;
  action: GrowthActionToken;
  onClaim: (rewardClaimId: string) => void;
}

/** Shows the levels one at a time, each with its rewards. */
export function LevelBenefitsCarousel({ home, action, onClaim }: LevelBenefitsCarouselProps) {
  const { t } = useTranslation();
  const current = home.level.current.level;
  const levels = activeLevels(home);
  // Starts at the user's level. A later change of `home` doesn't move the selection.
  const [selected, select] = useState(current);
  // Falls back to the first level if the selected one isn't active. The result is undefined only
  // if the list is empty.
  const shown = levels.find(({ level }) => level === selected) ?? levels[0];
  const strip = useRef<HTMLDivElement>(null);
  // Brings the pressed button into view after the arrows move the selection beyond the visible
  // part of the strip. `nearest` scrolls no further than needed. The hook must stay above the
  // early return, since React needs the same hooks on each render.
  useEffect(() => {
    const tab = strip.current?.querySelector('[aria-pressed="true"]');
    tab?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [shown?.level]);
  if (!shown) return <EmptyState title={t('growth.rewardsEmpty')} />;

  const place = levels.indexOf(shown);
  // `to` is a position in the list, not a level number, so gaps are skipped: with levels 1, 2 and
  // 4, the arrow after 2 leads to 4. At either end `levels[to]` is undefined, which disables the
  // arrow and gives it the label of the shown level.
  const step = (to: number, Icon: typeof ChevronLeftIcon) => (
    <IconButton
      aria-label={`Lv.${(levels[to] ?? shown).level}`}
      disabled={!levels[to]}
      className="vl-reach grid size-9 shrink-0 place-items-center rounded-md text-muted hover:bg-surface hover:text-ink disabled:text-line-strong"
      onClick={() => select(levels[to]!.level)}
    >
      <Icon size={18} />
    </IconButton>
  );
  // Passed on as `isLocked || undefined`, because React would write `false` as
  // `data-locked="false"`, and the `data-locked:` styles would match that too.
  const isLocked = shown.level > current;
  return (
    <div className="grid gap-4">
      <div className="flex items-center gap-1">
        {step(place - 1, ChevronLeftIcon)}
        <div ref={strip} className="flex min-w-0 flex-1 gap-1 overflow-x-auto">
          {levels.map(({ level }) => (
            <button
              key={level}
              type="button"
              aria-pressed={level === shown.level}
              aria-current={level === current ? 'step' : undefined}
              data-locked={level > current || undefined}
              className={cn(
                'vl-reach shrink-0 rounded-md px-3 py-1.5 text-sm tabular-nums data-locked:text-faint',
                level === shown.level ? 'bg-accent-soft font-semibold text-accent' : 'text-muted',
              )}
              onClick={() => select(level)}
            >
              Lv.{level}
            </button>
          ))}
        </div>
        {step(place + 1, ChevronRightIcon)}
      </div>
      <div aria-live="polite" data-locked={isLocked || undefined} className="grid gap-4">
        <div>
          <h3 className="text-base font-semibold wrap-anywhere">{shown.name}</h3>
          <p className="text-xs text-muted">
            {shown.required_xp} XP · {t(isLocked ? 'growth.rewardLocked' : 'growth.rewardUnlocked')}
          </p>
        </div>
      </div>
      <LevelRewardList home={home} level={shown.level} action={action} onClaim={onClaim} />
    </div>
  );
}

/*
 * Renders one feedback record as a status card with the level emblem, the earned points and, after
 * a rise in level, the rewards. The card keeps no open or closed state of its own: it calls
 * `onClose` and stays until its parent stops rendering it. Three paths lead there: the reading
 * time in `useReadFor`, the close button and the link to the growth page. `home` isn't read here,
 * but passed on to the reward sections.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useReadFor } from '#ui/environment/useReadFor.ts';
import { ChevronRightIcon, FlameIcon, XIcon } from '#ui/icons/icons.ts';
import { growthDayKey } from '../days/growthDay.ts';
import type { GrowthHome } from '../home.ts';
import { LevelEmblem } from '../levels/LevelEmblem.tsx';
import { FeedbackRewardSections } from './FeedbackRewardSections.tsx';
import type { GrowthFeedbackRecord } from './records.ts';

interface GrowthFeedbackToastProps {
  feedback: GrowthFeedbackRecord;
  home?: GrowthHome;
  onClose: () => void;
}

/**
 * Seconds of reading time before the card closes. Time while the page is hidden doesn't count:
 * after 60 hidden seconds, the card still has all seven.
 */
const secondsOnPage = 7;

/** Shows how many points an action has earned, and a new level with its rewards. */
export function GrowthFeedbackToast({ feedback, home, onClose }: GrowthFeedbackToastProps) {
  const { t } = useTranslation();
  const { xp_earned: xp, level_before, level_after, streak_days, created_at } = feedback;
  const card = useReadFor<HTMLDivElement>(secondsOnPage, onClose);
  // A rise from 2 to 4 gives one heading, for level 4. With equal levels, the plain heading
  // appears and the rewards are left out.
  const isLevelUp = level_after > level_before;
  // Show only a streak of today, because an earlier streak may be over.
  const isOfToday =
    created_at !== undefined && growthDayKey(new Date(created_at)) === growthDayKey();
  // Points of zero or more get a plus sign, so 10 reads "+10" and 0 reads "+0". A negative number
  // brings its own minus.
  return (
    <div
      ref={card}
      role="status"
      aria-live="polite"
      data-passing=""
      data-aside=""
      className="vl-card relative ml-auto flex w-full max-w-sm items-center gap-4 py-4 pr-11 pl-4 shadow-lg transition duration-200 ease-in-out starting:translate-y-3 starting:opacity-0 motion-reduce:transition-none"
    >
      <IconButton
        aria-label={t('common.close')}
        className="vl-reach absolute top-2 right-2 grid size-8 place-items-center rounded-full text-muted hover:bg-surface hover:text-ink"
        onClick={onClose}
      >
        <XIcon size={16} />
      </IconButton>
      <LevelEmblem level={level_after} size={52} />
      <div className="grid min-w-0 flex-1 gap-1.5">
        <h2 className="text-sm font-semibold">
          {isLevelUp
            ? t('rewardExperience.levelUp', { level: level_after })
            : t('rewardExperience.feedback')}
        </h2>
        <p className="flex flex-wrap items-baseline gap-x-3 text-muted">
          <strong className="text-xl font-semibold text-accent tabular-nums">
            {xp >= 0 && '+'}
            {xp} <small className="text-xs font-normal">XP</small>
          </strong>
          {isOfToday && streak_days > 0 && (
            <span className="flex items-center gap-1 self-center text-xs">
              <FlameIcon size={13} />
              {t('growthFeedback.streak', { count: streak_days })}
            </span>
          )}
        </p>
        {isLevelUp && <FeedbackRewardSections feedback={feedback} home={home} />}
        <Link
          to={appRoutes.growth}
          className="vl-reach flex items-center gap-0.5 text-xs text-muted hover:text-ink"
          onClick={onClose}
        >
          {t('rewardExperience.feedbackLink')}
          <ChevronRightIcon size={13} />
        </Link>
      </div>
    </div>
  );
}

/*
 * Renders the two header buttons and leaves all state and loading to the parent.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ClockIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';

/**
 * `hasHome` controls the history button alone, because the dialogs it opens are mounted only once
 * `home` exists. Refreshing stays possible without it, so the user can also reload after a failed
 * first request.
 */
interface GrowthHeaderActionsProps {
  hasHome: boolean;
  refreshing: boolean;
  onHistory: () => void;
  /**
   * The result is ignored, so a function that returns a promise fits as well.
   */
  onRefresh: () => unknown;
}

/** Shows the buttons that open the history of points and reload the growth page. */
export function GrowthHeaderActions({
  hasHome,
  refreshing,
  onHistory,
  onRefresh,
}: GrowthHeaderActionsProps) {
  const { t } = useTranslation();
  return (
    <>
      <Button variant="ghost" size="sm" disabled={!hasHome} onClick={onHistory}>
        <ClockIcon size={16} />
        {t('rewardExperience.xpHistory')}
      </Button>
      <Button
        variant="ghost"
        size="sm"
        className="size-9 p-0"
        tooltip
        aria-label={t('growth.refresh')}
        aria-busy={refreshing}
        onClick={onRefresh}
      >
        <AnimatedIcon kind="refresh" size={16} busy={refreshing} />
      </Button>
    </>
  );
}

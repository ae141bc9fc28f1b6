/*
 * Renders a floating gift button that leads to the growth page and can be dismissed with the small
 * close button in its hint. A dismissal is kept in component state as the path where it happened,
 * and with `rememberDismiss` also in session storage, from which the state is restored on the next
 * mount. The button is absent on the chat and growth pages, where `isThere` is true.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { storedText } from '#base/stored.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes, isWithin } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { aboveComposerClass } from '#ui/geometry/composerClearance.ts';
import { FloatingDock } from '#ui/geometry/FloatingDock.tsx';
import { XIcon } from '#ui/icons/icons.ts';

interface GrowthGiftDockProps {
  hidden: boolean;
  liftedForTabs?: boolean;
  liftedForComposer?: boolean;
  /** Whether a dismissed button stays hidden until the tab is closed. Otherwise it returns on the next page. */
  rememberDismiss?: boolean;
}

/**
 * Holds '1' after a remembered dismissal. Session storage belongs to one tab and survives a reload
 * of it.
 */
const dismissal = storedText('vorlane.invitation-dock.dismissed', () => window.sessionStorage);

/**
 * Stretches both images over the same square, so that the lid, which comes later, is drawn on top
 * of the body.
 */
const art = 'absolute inset-0 size-full';

/** Shows a floating button that opens the growth page. */
export function GrowthGiftDock({
  hidden,
  liftedForTabs = false,
  liftedForComposer = false,
  rememberDismiss = true,
}: GrowthGiftDockProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const path = useCurrentPath();
  // Any defined path hides the button; which path it is matters just when `rememberDismiss` is
  // false.
  const [dismissedAt, setDismissedAt] = useState(() =>
    rememberDismiss && dismissal.read() === '1' ? path : undefined,
  );
  // Setting state during render makes React render again at once, so the button returns without an
  // effect. Dismissed on /a, it comes back on /b and is then also there on /a again. This must
  // stay above the early return below, which would otherwise end the render before the reset.
  if (!rememberDismiss && dismissedAt !== undefined && dismissedAt !== path)
    setDismissedAt(undefined);
  const isThere = isWithin(path, appRoutes.chat) || isWithin(path, appRoutes.growth);
  if (hidden || dismissedAt !== undefined || isThere) return null;

  function dismiss(): void {
    setDismissedAt(path);
    if (rememberDismiss) dismissal.write('1');
  }

  const label = t('growth.title');
  return (
    <FloatingDock
      label={label}
      liftedForTabs={liftedForTabs}
      liftedForComposer={liftedForComposer}
      restingClass={cn(liftedForComposer ? aboveComposerClass : 'bottom-[236px]', 'md:bottom-40')}
      className="relative size-14"
      onOpen={() => void navigate(appRoutes.growth)}
      hint={
        <span className="pointer-events-auto flex items-center gap-1 rounded-full border border-line bg-panel py-1 pr-1 pl-3 text-xs text-muted shadow-md">
          {t('rewardExperience.allBenefits')}
          <IconButton
            aria-label={t('common.labelled', { label, value: t('common.close') })}
            className="vl-reach grid size-6 place-items-center rounded-full hover:bg-surface hover:text-ink"
            onClick={dismiss}
          >
            <XIcon size={12} />
          </IconButton>
        </span>
      }
    >
      <img src="/images/invitation/gift-body.webp" alt="" draggable={false} className={art} />
      <img src="/images/invitation/gift-lid.webp" alt="" draggable={false} className={art} />
    </FloatingDock>
  );
}

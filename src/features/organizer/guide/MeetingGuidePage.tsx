/*
 * Leads the user through guideSteps with one index, and keeps one demo conference for the whole
 * tour. The current step selects the workspace to show, and an effect scrolls its highlighted
 * element into view. The button in the coach applies the step's change to the demo before it
 * advances, whereas the workspaces receive `next`, which only advances. Going back changes the
 * index alone, so whatever was done to the demo stays done.
 */
import './guide.css';
import { useEffect, useRef, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { scrollSmoothlyTo } from '#features/conference/scrollSmoothlyTo.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isWithin, appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { ArrowLeftIcon, LogOutIcon, MousePointerClickIcon } from '#ui/icons/icons.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { afterStep, demoConference } from './demoConference.ts';
import { GuideBroadcastWorkspace } from './GuideBroadcastWorkspace.tsx';
import { GuideManageWorkspace } from './GuideManageWorkspace.tsx';
import { guideSteps, isBroadcastStep } from './guideSteps.ts';

/** Whether the user came from another conference page. The exit button then leads back to that page. */
function cameFromConferences(state: unknown): boolean {
  // The state of a history entry can hold anything or be null, so a `returnTo` that isn't a string
  // counts as no origin.
  const returnTo = (state as { returnTo?: unknown } | null)?.returnTo;
  if (typeof returnTo !== 'string') return false;
  // Only the path is compared: "/a?tab=1#top" becomes "/a".
  const [path = ''] = returnTo.split(/[?#]/);
  // Paths of the guide itself don't count, or the exit button could lead back into the guide.
  return isWithin(path, appRoutes.conferences) && !isWithin(path, appRoutes.meetingGuide);
}

/**
 * `step` counts from 1, so the bar is never empty: with 12 steps, step 3 fills 25% and the last
 * one 100%.
 */
function GuideProgress({ step }: { step: number }) {
  const { t } = useTranslation();
  const total = guideSteps.length;
  const label = t('conference.guide.progress', { current: step, total });
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={step}
      className="vl-guide__progress"
    >
      <span>{label}</span>
      <i>
        <i style={{ width: `${(step / total) * 100}%` }} />
      </i>
    </div>
  );
}

/** Guides an organizer through their first conference, with sample data. */
export default function MeetingGuidePage() {
  const { t } = useTranslation();
  const { state } = useLocation();
  const navigate = useNavigate();
  const [index, setIndex] = useState(0);
  // The function itself is passed, so React calls it for the first render and later renders keep
  // the edited demo.
  const [demo, setDemo] = useState(demoConference);
  const { target, title, description } = guideSteps[index]!;
  const isLast = index === guideSteps.length - 1;
  // Stays on the last step when called there. Past the end, `guideSteps[index]!` would be
  // undefined and the page would fail.
  const next = () => setIndex((step) => Math.min(step + 1, guideSteps.length - 1));

  const canvas = useRef<HTMLDivElement>(null);
  // Waits for the next frame before it measures, as a new step can bring in the other workspace.
  // The cleanup drops a scroll that is still waiting when the step changes or the page closes, so
  // `canvas.current!` isn't read after unmounting.
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      // The page contains two versions of some elements, one for phones and one for desktops. Only one is visible.
      const shown = [...canvas.current!.querySelectorAll(`[data-guide-target="${target}"]`)].find(
        (element) => element.getClientRects().length > 0,
      );
      // A step without a visible element leaves the scroll position as it is.
      if (!shown) return;
      // The height to fit into is that of the nearest scrolling region around the element, or of
      // the whole canvas if there is none.
      const room = shown.closest('[data-scroll-region]') ?? canvas.current!;
      // If the element is too high to fit, show its beginning.
      scrollSmoothlyTo(shown, shown.clientHeight > room.clientHeight ? 'start' : 'center');
    });
    return () => cancelAnimationFrame(frame);
  }, [target]);

  // Repeating a change that the user has already made does no harm, because afterStep sets fixed
  // values and doesn't toggle them.
  function completeStep(): void {
    setDemo(afterStep(demo, target));
    next();
  }
  // Going back returns to the existing history entry. Otherwise the list of conferences replaces
  // the guide, so the browser's Back button doesn't reopen it.
  function leave(): void {
    if (cameFromConferences(state)) void navigate(-1);
    else void navigate(appRoutes.conferences, { replace: true });
  }

  return (
    <main aria-label={t('conference.guide.title')} className="vl-guide">
      <header>
        <BrandLockup className="max-sm:hidden" />
        <GuideProgress step={index + 1} />
        <Button variant="ghost" size="sm" onClick={leave}>
          <LogOutIcon size={14} />
          {t('conference.guide.exitDemo')}
        </Button>
      </header>
      <div ref={canvas} className="flex min-h-0 flex-col overflow-auto">
        <p className="vl-guide__notice">{t('conference.guide.demoNotice')}</p>
        {isBroadcastStep(target) ? (
          <GuideBroadcastWorkspace demo={demo} target={target} onNext={next} />
        ) : (
          <GuideManageWorkspace demo={demo} setDemo={setDemo} target={target} onNext={next} />
        )}
      </div>
      <section aria-live="polite" className="vl-guide__coach">
        <PageHeader title={t(title)} description={t(description)} />
        <footer>
          <Button
            variant="ghost"
            disabled={index === 0}
            onClick={() => setIndex((step) => Math.max(step - 1, 0))}
          >
            <ArrowLeftIcon size={15} />
            {t('conference.guide.previous')}
          </Button>
          <Button onClick={isLast ? leave : completeStep}>
            {!isLast && <MousePointerClickIcon size={15} />}
            {t(isLast ? 'conference.guide.returnToMeeting' : 'conference.guide.next')}
          </Button>
        </footer>
      </section>
    </main>
  );
}

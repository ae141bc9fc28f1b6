import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useFocusReturn } from '#ui/environment/focusReturn.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { reviewPaneWidth } from '../layout/prefs.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewBar } from './ReviewBar.tsx';
import { ReviewStandIn } from './ReviewStandIn.tsx';

const StandIn = (props: StandInProps) => (
  <>
    <ReviewBar />
    <ReviewStandIn {...props} />
  </>
);

const ReviewContents = lazyPart(
  'review-pane',
  async () => (await import('./ReviewContents.tsx')).ReviewContents,
  StandIn,
);

/** Smallest width of the page beside the pane, in pixels. */
const minPageWidth = 480;

const widest = `max(${reviewPaneWidth.min}px, 100% - ${minPageWidth}px)`;

interface ReviewPaneProps {
  /** Width of the page and the pane together, in pixels. 0 until it has been measured. */
  room: number;
}

/** Shows the open review items on the right of the workspace frame, or over the page if there is no room beside it. */
export function ReviewPane({ room }: ReviewPaneProps) {
  const open = useShellLayoutStore(({ reviewOpen }) => reviewOpen);
  const returnFocus = useFocusReturn(open);
  const returnLostFocus = useEffectEvent(() => {
    if (document.activeElement === document.body) returnFocus();
  });
  useEffect(() => {
    if (!open) returnLostFocus();
  }, [open]);
  return open && <OpenPane isTight={room > 0 && room < minPageWidth + reviewPaneWidth.min} />;
}

function OpenPane({ isTight }: { isTight: boolean }) {
  const { t } = useTranslation();
  const width = useShellLayoutStore(({ reviewWidth }) => reviewWidth);
  const floating = useShellLayoutStore(({ tablet }) => tablet) || isTight;
  const belowSidebar = useShellLayoutStore(({ sidebarOverlay }) => sidebarOverlay);
  const { setReviewOpen, setReviewWidth, setReviewFloats, uncoverPage } =
    useShellLayoutStore.getState();
  useLayoutEffect(() => setReviewFloats(floating), [floating, setReviewFloats]);
  useCloseByEscape(floating && !belowSidebar, () => setReviewOpen(false));
  useEffect(() => {
    // After Back, the pane would cover the page to which the user has returned, so close it.
    window.addEventListener('popstate', uncoverPage);
    return () => window.removeEventListener('popstate', uncoverPage);
  }, [uncoverPage]);

  return (
    <>
      {floating && (
        <div className="vl-mask z-40" aria-hidden="true" onClick={() => setReviewOpen(false)} />
      )}
      <section
        aria-label={t('ui2.shell.review.label')}
        className={cn(
          'vl-review flex flex-col bg-panel md:pt-[var(--vl-notice-room,0px)]',
          floating
            ? 'fixed inset-y-0 right-0 z-41 max-w-[calc(100%-2.5rem)] shadow-xl'
            : 'relative shrink-0 border-l border-line',
        )}
        style={{ width, maxWidth: floating ? undefined : widest }}
      >
        {!floating && (
          <ResizeHandle
            edge="start"
            width={width}
            min={reviewPaneWidth.min}
            max={reviewPaneWidth.max}
            label={t('ui2.shell.review.resize')}
            onResize={setReviewWidth}
            onReset={() => setReviewWidth(reviewPaneWidth.default)}
          />
        )}
        <ReviewContents />
      </section>
    </>
  );
}

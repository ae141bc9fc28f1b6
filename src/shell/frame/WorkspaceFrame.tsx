/*
 * Lays out the window as a frame of fixed height, in which the page scrolls and the document
 * doesn't. `WorkspaceFrame` gets the layout mode from its caller. On phones it stacks the parts in
 * a column under the impersonation banner; otherwise they stand side by side. The page passes
 * through `WithReviewPane` as `children`, so that page and pane share one measured width.
 */
import type { MouseEvent, ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { CommandPalette } from '../commandPalette/CommandPalette.tsx';
import type { LayoutMode } from '../layout/layoutMode.ts';
import { ReviewPane } from '../review/ReviewPane.tsx';
import { WorkspaceSidebar } from '../sidebar/WorkspaceSidebar.tsx';
import { ImpersonationBanner } from './ImpersonationBanner.tsx';
import { FrameCompanions } from './lazyParts.ts';
import { PageRegion } from './PageRegion.tsx';
import { useFramedPage } from './useFramedPage.ts';
import { useFrameThemeColor } from './useFrameThemeColor.ts';

function SkipLink() {
  const { t } = useTranslation();
  const skip = (event: MouseEvent) => {
    event.preventDefault();
    // The cancelled click no longer moves to the anchor or writes `#vl-main` into the address, so
    // the focus is set here. An element with this id must be in the document and able to take the
    // focus.
    document.getElementById('vl-main')!.focus();
  };
  return (
    <a
      href="#vl-main"
      className="sr-only z-100 rounded-md bg-ink font-medium text-bg shadow-lg focus:not-sr-only focus:fixed focus:top-3 focus:left-3 focus:px-4 focus:py-2"
      onClick={skip}
    >
      {t('ui2.shell.a11y.skipToMain')}
    </a>
  );
}

/**
 * Shows the review pane beside the page. A component of its own, so that a new width renders only the pane, and not the
 * page.
 */
function WithReviewPane({ children: page }: { children: ReactNode }) {
  // A new `room` renders this component again, but `page` is still the same element made by
  // `WorkspaceFrame`, so React skips it.
  const [measureRoom, room] = useElementWidth();
  return (
    <div ref={measureRoom} className="relative flex min-h-0 min-w-0 flex-1">
      {page}
      <ReviewPane room={room} />
    </div>
  );
}

/** The frame of browsers and the desktop application: the sidebar, the page and the review pane. */
export function WorkspaceFrame({ mode }: { mode: LayoutMode }) {
  const { live } = useFramedPage();
  // `false` means no header: outside the special cases of the hook, the colour comes from
  // `--vl-bg` and not from `--vl-panel`.
  useFrameThemeColor(false);
  const onPhone = mode === 'mobile';
  return (
    <div
      data-workspace={mode}
      className={cn('vl-page flex h-dvh overflow-hidden', onPhone && 'flex-col')}
    >
      {onPhone && <ImpersonationBanner />}
      <SkipLink />
      <WorkspaceSidebar mobile={onPhone} />
      <WithReviewPane>
        <PageRegion mode={mode} className={live ? 'overflow-hidden' : 'overflow-y-auto'} />
      </WithReviewPane>
      <CommandPalette />
      <FrameCompanions />
    </div>
  );
}

/*
 * Lays out the page between a sidebar, a mobile header and bottom tabs, and decides from the path,
 * the screen width and the keyboard which of them apply. Those decisions meet in tabsShown, which
 * controls the scrolling mode, the bottom padding, the swipe between tabs and the docks. PageDocks
 * also receives the drawer element and the width of the row that holds the page.
 */
import { useState } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import { isDesktopHost } from '#hosts/facts.ts';
import { cn } from '#ui/base/cn.ts';
import { useRoomForKeyboard } from '#ui/environment/softKeyboard.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { hasMobileHeader } from './backTargets.ts';
import { BottomTabs } from './BottomTabs.tsx';
import { ClassicSidebar } from './ClassicSidebar.tsx';
import { FrameCompanions } from './FrameCompanions.tsx';
import { ImpersonationBanner } from './ImpersonationBanner.tsx';
import { MobileHeader } from './MobileHeader.tsx';
import { PageDocks } from './PageDocks.tsx';
import { PageRegion } from './PageRegion.tsx';
import { useTabMemory } from './tabMemory.ts';
import { useFramedPage } from './useFramedPage.ts';
import { useFrameThemeColor } from './useFrameThemeColor.ts';
import { useTabSwipe } from './useTabSwipe.ts';

const inMobileShell = buildConfig.target === 'shell';

/** The frame of the mobile shell and the mini program. Phones have a header and tabs, larger screens have a sidebar. */
export default function ClassicFrame() {
  const { path, tabletOrWider, live, isChat } = useFramedPage();
  const { activeTab, settingsParentTab } = useTabMemory(path);
  const keyboardOpen = useRoomForKeyboard();
  // Kept in state and not in a ref, because the element exists only after the first render.
  // Setting it renders again, and PageDocks then gets the element in place of null.
  const [drawer, setDrawer] = useState<HTMLElement | null>(null);
  // The measured row contains the page and the drawer but not the sidebar, so the width changes
  // when the sidebar is resized.
  const [measureRow, availableWidth] = useElementWidth();
  const headerShown = hasMobileHeader(path);
  useFrameThemeColor(headerShown);

  const onPhone = !tabletOrWider;
  // The desktop app has no tabs, and neither has a live page on a phone. A live page on a tablet
  // keeps its tab, so tabsShown can be true on a wide screen, where the bar's own md:hidden class
  // hides it.
  const tab = isDesktopHost() || (live && onPhone) ? undefined : activeTab;
  const tabsShown = tab !== undefined;
  // On a phone, the whole document scrolls, so that the browser can hide its address bar.
  const scrollsWhole = onPhone && tabsShown && !isChat;
  // The hook is called on every render, and its argument switches it on. The open keyboard turns
  // it off, just as it hides the tabs.
  const swipe = useTabSwipe(inMobileShell && onPhone && tabsShown && !keyboardOpen);
  return (
    <div
      className={cn(
        'vl-page flex flex-col md:flex-row',
        scrollsWhole ? 'min-h-dvh [--vl-page-scroll:visible]' : 'h-dvh',
        tabsShown && !keyboardOpen && 'max-md:pb-[calc(96px+env(safe-area-inset-bottom))]',
        // On a phone, the header itself leaves room for the status bar.
        inMobileShell && [
          'pt-[var(--vl-native-safe-top,env(safe-area-inset-top))]',
          headerShown && 'max-md:pt-0',
        ],
      )}
    >
      {onPhone && <ImpersonationBanner />}
      <ClassicSidebar />
      <div className="flex min-h-0 min-w-0 flex-1 flex-col">
        <MobileHeader settingsParentTab={settingsParentTab} />
        <div ref={measureRow} className="flex min-h-0 flex-1">
          <PageRegion
            swipe={swipe}
            className={cn(
              !scrollsWhole && (live ? 'overflow-hidden' : 'overflow-y-auto'),
              isChat && tabsShown && 'pb-3',
            )}
          />
          <div ref={setDrawer} />
        </div>
      </div>
      {tab && <BottomTabs activeTab={tab} hidden={keyboardOpen} />}
      <PageDocks
        tabsShown={tabsShown}
        keyboardOpen={keyboardOpen}
        drawer={drawer}
        availableWidth={availableWidth}
      />
      <FrameCompanions tabsShown={tabsShown} />
    </div>
  );
}

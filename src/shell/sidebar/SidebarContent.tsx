/*
 * Puts together what stands inside the sidebar, from top to bottom: brand and toggle, mode switch
 * and actions, the lists, and a footer with the user menu. The caller owns the state and passes it
 * in through `model`, `sides` and `collapsed`, while the toggle changes it by running a command.
 * `collapsed` is decided first, and only an expanded sidebar then chooses between recordings and
 * work lists by the mode. The work lists are a separately loaded part that is requested ahead of
 * time, so both modes pay for it only once the browser is idle.
 */
import { type Ref, useEffect } from 'react';
import { preloadWhenIdle } from '#base/preloadWhenIdle.ts';
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { BrandTile } from '#ui/brand/BrandTile.tsx';
import { PanelLeftIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { toggleSidebar } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { ImpersonationBanner } from '../frame/ImpersonationBanner.tsx';
import { UserMenu } from '../frame/UserMenu.tsx';
import { RailLinks } from './classic/RailLinks.tsx';
import { AllHistoryLink } from './recordings/AllHistoryLink.tsx';
import { RecentRecordings } from './recordings/RecentRecordings.tsx';
import { SidebarActions } from './SidebarActions.tsx';
import { SidebarSkeleton } from './SidebarSkeleton.tsx';
import type { WorkspaceSidebarModel } from './useWorkspaceSidebarModel.ts';
import type { WorkspaceSides } from './useWorkspaceSides.ts';
import { WorkspaceModeSwitch } from './WorkspaceModeSwitch.tsx';

interface SidebarHeadProps {
  collapsed: boolean;
  mobile: boolean;
  /**
   * Handed on to the button itself, so that the caller can focus it after the sidebar has been
   * mounted in another place.
   */
  toggleRef: Ref<HTMLButtonElement>;
}

/** Shows the logo, and the button that expands and collapses the sidebar. */
function SidebarHead({ collapsed, mobile, toggleRef }: SidebarHeadProps) {
  const { t } = useTranslation();
  // The click runs the `toggleSidebar` command with this scope. The shortcut in the tooltip comes
  // from the same command object, so button and hint can't drift apart.
  const scope = useCommandScope();
  // Names what a click will do, not the present state: a collapsed sidebar gets the text for
  // expanding. The text is the accessible name everywhere, but the tooltip only off phones.
  const label = t(collapsed ? 'ui2.shell.sidebar.expand' : 'ui2.shell.sidebar.collapse');
  return (
    <header
      className={cn(
        'flex shrink-0 items-center justify-between',
        collapsed ? 'flex-col gap-2 pt-3' : 'h-13 pr-2 pl-4',
      )}
    >
      {collapsed ? <BrandTile size={22} /> : <BrandLockup />}
      <button
        ref={toggleRef}
        type="button"
        aria-label={label}
        aria-pressed={!collapsed}
        data-tooltip={mobile ? undefined : label}
        data-tooltip-keys={formatShortcut(toggleSidebar.keys!)}
        className="grid size-8 place-items-center rounded-md text-muted transition-colors hover:bg-ink/5 hover:text-ink pointer-coarse:size-11"
        onClick={() => toggleSidebar.run(scope)}
      >
        <PanelLeftIcon size={17} strokeWidth={1.7} />
      </button>
    </header>
  );
}

/** Loads separately, because the record page doesn't need these lists. */
const WorkLists = lazyPart(
  'work-lists',
  async () => (await import('./WorkLists.tsx')).WorkLists,
  SidebarSkeleton,
);

/** Rows fade out where they are scrolled past the upper or lower edge. The list's padding leaves room for the lower one. */
const softEdges =
  'pb-4 mask-[linear-gradient(transparent,black_6px,black_calc(100%-16px),transparent)]';

interface SidebarContentProps {
  /**
   * Feeds the work lists. Its `confirmDialog` is rendered last and outside the branch on
   * `collapsed`, so a question stays on screen whichever content is shown.
   */
  model: WorkspaceSidebarModel;
  sides: WorkspaceSides;
  collapsed: boolean;
  /**
   * Changes just two details here: the toggle gets no tooltip text, and the footer adds no padding
   * for the safe area.
   */
  mobile: boolean;
  toggleRef: Ref<HTMLButtonElement>;
}

/** Shows the content of the workspace sidebar, beside the page or over the page. */
export function SidebarContent({
  model,
  sides,
  collapsed,
  mobile,
  toggleRef,
}: SidebarContentProps) {
  // Runs once after mounting, in record mode too, so that a later switch to work need not wait for
  // the download. The arrow function returns the result of `preloadWhenIdle`, which React takes as
  // the effect's cleanup, so adding braces would drop it.
  useEffect(() => preloadWhenIdle(WorkLists.preload), []);
  // Matters only while expanded. Record mode also places `AllHistoryLink` below the scrolling box,
  // where it stays in view. The collapsed rail passes the mode to `RailLinks` instead.
  const isRecordMode = sides.mode === 'record';
  return (
    <>
      <SidebarHead collapsed={collapsed} mobile={mobile} toggleRef={toggleRef} />
      <div className={cn('flex shrink-0 flex-col gap-3 pt-1 pb-3', collapsed ? 'px-1' : 'px-2')}>
        <WorkspaceModeSwitch
          mode={sides.mode}
          capturing={sides.recording}
          collapsed={collapsed}
          onChange={sides.choose}
        />
        <SidebarActions mode={sides.mode} collapsed={collapsed} />
      </div>
      {collapsed ? (
        <div className="flex flex-1 shrink-0 flex-col gap-px px-1 pb-4">
          <RailLinks mode={sides.mode} />
        </div>
      ) : (
        <div className="mb-(--vl-dock-room) flex min-h-0 flex-1 flex-col">
          <div
            className={cn(
              'flex min-h-0 flex-col gap-4 overflow-y-auto overscroll-contain px-2 [scrollbar-width:thin]',
              softEdges,
            )}
          >
            {isRecordMode ? <RecentRecordings /> : <WorkLists model={model} />}
          </div>
          {isRecordMode && (
            <div className="shrink-0 px-2 pb-2">
              <AllHistoryLink />
            </div>
          )}
        </div>
      )}
      <footer
        className={cn(
          'flex shrink-0 flex-col gap-1 border-t border-line py-1',
          collapsed ? 'px-1' : 'px-2',
          // On a phone, the sheet around the sidebar already leaves room at the bottom.
          !mobile && 'pb-[max(0.25rem,env(safe-area-inset-bottom))]',
        )}
      >
        <ImpersonationBanner variant="inline" collapsed={collapsed} />
        <UserMenu workspace collapsed={collapsed} />
      </footer>
      {model.confirmDialog}
    </>
  );
}

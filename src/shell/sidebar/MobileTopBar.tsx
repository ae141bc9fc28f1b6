/*
 * Renders a top bar with three controls: a button that opens the sidebar as an overlay, the switch
 * between workspace modes and a link to the profile. The mode and the recording state come from
 * `sides`, while the overlay is opened through the layout store.
 */
import { NavLink } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { MenuIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { NavIcon } from './classic/NavIcon.tsx';
import { navItems } from './classic/navItems.ts';
import type { WorkspaceSides } from './useWorkspaceSides.ts';
import { WorkspaceModeSwitch } from './WorkspaceModeSwitch.tsx';

/**
 * Shared by the menu button and the profile link. Only the link can match `aria-[current=page]`,
 * which `NavLink` sets while its page is open.
 */
const buttonLook =
  'grid size-11 shrink-0 place-items-center rounded-md text-muted transition-colors hover:text-ink aria-[current=page]:text-ink';

/** What a phone shows of the sidebar until it is opened. */
export function MobileTopBar({ sides }: { sides: WorkspaceSides }) {
  const { t } = useTranslation();
  // Read without subscribing, since only the setter is needed; changes in the store don't render
  // the bar again.
  const { setSidebarOverlay } = useShellLayoutStore.getState();
  // Relies on `navItems` having an entry with the key "profile"; without it, rendering throws.
  const { icon: ProfileIcon, labelKey } = navItems.find(({ key }) => key === 'profile')!;
  return (
    <header className="@container flex shrink-0 items-center justify-between border-b border-line px-2 pt-[max(0.375rem,env(safe-area-inset-top))] pb-1.5">
      <button
        type="button"
        aria-label={t('ui2.shell.sidebar.expand')}
        aria-haspopup="dialog"
        className={buttonLook}
        onClick={() => setSidebarOverlay(true)}
      >
        <MenuIcon size={20} strokeWidth={1.7} />
      </button>
      <WorkspaceModeSwitch mode={sides.mode} capturing={sides.recording} onChange={sides.choose} />
      <NavLink to={appRoutes.profile} aria-label={t(labelKey)} className={buttonLook}>
        {({ isActive }) => (
          <NavIcon item="profile" active={isActive} variant="mobile">
            <ProfileIcon size={20} strokeWidth={1.7} />
          </NavIcon>
        )}
      </NavLink>
    </header>
  );
}

import { NavLink } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { useTranslation } from '#texts/texts.ts';
import { AudioLinesIcon, PlusIcon, SearchIcon, SquarePenIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { NavIcon } from './NavIcon.tsx';
import { navItems } from './navItems.ts';
import { railLook, rowLook } from './rowLooks.ts';
import { ShellRow } from './ShellRow.tsx';
import { SidebarRecordingClock } from './SidebarRecordingClock.tsx';
import type { WorkspaceSides } from './useWorkspaceSides.ts';

const iconLook = { size: 16, strokeWidth: 1.8, className: 'shrink-0' };

interface SidebarActionsProps {
  sides: WorkspaceSides;
  collapsed: boolean;
  onNewThread: () => void;
}

function ReturnToRecording({ sides, collapsed }: Omit<SidebarActionsProps, 'onNewThread'>) {
  const { t } = useTranslation();
  return (
    <ShellRow
      collapsed={collapsed}
      icon={<AudioLinesIcon {...iconLook} />}
      label={t('record.returnToLive')}
      trailing={<SidebarRecordingClock />}
      onClick={sides.openRecording}
    />
  );
}

function ProfileLink({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation();
  const { icon: Icon, labelKey } = navItems.find(({ key }) => key === 'profile')!;
  const label = t(labelKey);
  return (
    <Tooltip label={collapsed && label}>
      <NavLink
        to={appRoutes.profile}
        aria-label={label}
        className={cn(rowLook, collapsed && railLook)}
      >
        {({ isActive }) => (
          <>
            <NavIcon item="profile" active={isActive} variant="sidebar">
              <Icon size={16} strokeWidth={1.8} />
            </NavIcon>
            {!collapsed && <span className="min-w-0 truncate">{label}</span>}
          </>
        )}
      </NavLink>
    </Tooltip>
  );
}

/** What the user starts from anywhere: a recording or a conversation, a search, the profile. */
export function SidebarActions({ sides, collapsed, onNewThread }: SidebarActionsProps) {
  const { t } = useTranslation();
  const { setSidebarOverlay, setPaletteOpen } = useShellLayoutStore.getState();
  const atWork = sides.mode === 'work';
  return (
    <div className="flex flex-col gap-px">
      {atWork && (
        <ShellRow
          collapsed={collapsed}
          icon={<SquarePenIcon {...iconLook} />}
          label={t('ui2.shell.workspace.newChat')}
          shortcut="Mod+N"
          onClick={onNewThread}
        />
      )}
      {!atWork && sides.capturing && <ReturnToRecording sides={sides} collapsed={collapsed} />}
      {!atWork && !sides.capturing && (
        <ShellRow
          collapsed={collapsed}
          icon={<PlusIcon {...iconLook} />}
          label={t('ui2.shell.workspace.newRecording')}
          onClick={sides.openRecording}
        />
      )}
      <ShellRow
        collapsed={collapsed}
        icon={<SearchIcon {...iconLook} />}
        label={t('ui2.shell.sidebar.search')}
        shortcut="Mod+K"
        onClick={() => {
          setSidebarOverlay(false);
          setPaletteOpen(true);
        }}
      />
      <ProfileLink collapsed={collapsed} />
      {atWork && sides.capturing && !collapsed && (
        <ReturnToRecording sides={sides} collapsed={false} />
      )}
    </div>
  );
}

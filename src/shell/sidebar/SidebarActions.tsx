/*
 * Builds the top rows of the sidebar from the workspace mode and from whether a recording is
 * running. `CommandRow` turns a command into a `ShellRow`, so label, icon, shortcut and action
 * come from one definition. The command scope supplies both the recording state and the context in
 * which commands run.
 */
import type { ReactNode } from 'react';
import { NavLink } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { PlusIcon } from '#ui/icons/icons.ts';
import { type Command, newThread, openPalette, returnToRecording } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { NavIcon } from './classic/NavIcon.tsx';
import { navItems } from './classic/navItems.ts';
import { SidebarRecordingClock } from './recordings/SidebarRecordingClock.tsx';
import { ShellRow } from './ShellRow.tsx';
import type { WorkspaceMode } from './workspaceMode.ts';

interface CommandRowProps {
  command: Command;
  collapsed: boolean;
  trailing?: ReactNode;
}

/**
 * Passes `collapsed` and `trailing` through to `ShellRow` unchanged. The scope goes to `label` as
 * well as to `run`, so a command can word its label to suit the situation.
 */
function CommandRow({ command, ...row }: CommandRowProps) {
  const { t } = useTranslation();
  const scope = useCommandScope();
  return (
    <ShellRow
      {...row}
      icon={command.icon}
      label={t(command.label(scope))}
      shortcut={command.keys}
      onClick={() => command.run(scope)}
    />
  );
}

/**
 * The clock is `trailing` content, which `ShellRow` leaves out when collapsed.
 */
const ReturnToRecording = ({ collapsed }: { collapsed: boolean }) => (
  <CommandRow
    command={returnToRecording}
    collapsed={collapsed}
    trailing={<SidebarRecordingClock />}
  />
);

function NewRecording({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation();
  const { go } = useCommandScope();
  const path = useCurrentPath();
  return (
    <ShellRow
      collapsed={collapsed}
      current={path === appRoutes.record}
      icon={PlusIcon}
      label={t('ui2.shell.workspace.newRecording')}
      onClick={() => void go(appRoutes.record, { replace: true })}
    />
  );
}

function ProfileLink({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation();
  // Needs an entry with the key "profile" in `navItems`, as the result is destructured at once.
  const { icon: Icon, labelKey } = navItems.find(({ key }) => key === 'profile')!;
  // Also used as `aria-label`, because the collapsed row shows only the icon and would otherwise
  // have no name.
  const label = t(labelKey);
  return (
    <NavLink
      to={appRoutes.profile}
      aria-label={label}
      data-tooltip={label}
      className={cn('vl-row', collapsed && 'vl-row--rail')}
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
  );
}

interface SidebarActionsProps {
  mode: WorkspaceMode;
  collapsed: boolean;
}

/** Shows the actions at the top of the sidebar: a new recording or thread, the search and the profile. */
export function SidebarActions({ mode, collapsed }: SidebarActionsProps) {
  const { capturing } = useCommandScope();
  const atWork = mode === 'work';
  // Outside work mode, the first row starts a recording or leads back to the running one. In work
  // mode that place belongs to the new thread, so a running recording gets an extra row at the
  // end, but only while the sidebar is expanded.
  const Recording = capturing ? ReturnToRecording : NewRecording;
  return (
    <div className="flex flex-col gap-px">
      {atWork ? (
        <CommandRow command={newThread} collapsed={collapsed} />
      ) : (
        <Recording collapsed={collapsed} />
      )}
      <CommandRow command={openPalette} collapsed={collapsed} />
      <ProfileLink collapsed={collapsed} />
      {atWork && capturing && !collapsed && <ReturnToRecording collapsed={false} />}
    </div>
  );
}

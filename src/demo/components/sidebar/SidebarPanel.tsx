/*
 * Assembles the classic sidebar from real shell components and reports what the user does through
 * callbacks. `AppSidebar` gets the bell as its notification slot, the account area as its footer
 * and the navigation rows as its children. A click on a row calls `onNavigate`, and the row is
 * marked as current once the parent passes the new path back as `selectedPath`. The `collapsed`
 * flag runs through all these parts: it hides their visible text, while labels for assistive
 * technology stay in place.
 */
import { useId } from 'react';
import { clamp } from '#base/clamp.ts';
import { NotificationBell } from '#features/announcements/NotificationBell.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { XpRing } from '#shell/frame/XpRing.tsx';
import { AppSidebar } from '#shell/sidebar/classic/AppSidebar.tsx';
import { NavIcon } from '#shell/sidebar/classic/NavIcon.tsx';
import { type NavItem, navItems } from '#shell/sidebar/classic/navItems.ts';
import { SidebarItem, SidebarSeparator } from '#shell/sidebar/classic/SidebarItem.tsx';
import { useSidebarWidth } from '#shell/sidebar/classic/useSidebarWidth.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  ChevronDownIcon,
  GiftIcon,
  LogOutIcon,
  SettingsIcon,
  ShieldIcon,
} from '#ui/icons/icons.ts';

/**
 * The bell sends `notifications` and the account menu sends the other two. What an action does is
 * decided by the parent.
 */
export type AccountAction = 'notifications' | 'settings' | 'logout';

interface SidebarPanelProps {
  /** The path of the open page. */
  selectedPath: string;
  /**
   * Receives the `to` path of a navigation item, or the growth path from the row below the
   * separator.
   */
  onNavigate: (path: string) => void;
  collapsed: boolean;
  onToggle: () => void;
  account: { name: string };
  /** `progress` is the progress towards the next level, in percent. */
  growth: { level: number; progress: number };
  recording?: boolean;
  hasNotifications?: boolean;
  /** Set while an administrator uses the application as this user. */
  impersonating?: boolean;
  /**
   * Called by the exit button of the note, which is rendered only while `impersonating` is true.
   */
  onExitImpersonation: () => void;
  onAction: (action: AccountAction) => void;
}

/**
 * Picks its shared props from `SidebarPanelProps`, so a type change there reaches the rows without
 * a second edit.
 */
interface NavRowProps extends Pick<SidebarPanelProps, 'collapsed' | 'selectedPath' | 'onNavigate'> {
  item: NavItem;
  recording: boolean;
}

/**
 * Turns one entry of `navItems` into a sidebar row. The icon is renamed to `Glyph` because JSX
 * treats a lower-case tag as an HTML element.
 */
function NavRow({ item, selectedPath, onNavigate, collapsed, recording }: NavRowProps) {
  const { t } = useTranslation();
  const { key, to, labelKey, icon: Glyph } = item;
  // The comparison is exact, so a path below `to` would not mark this row as current.
  const isCurrent = to === selectedPath;
  // Limits the recording mark to the `record` row, although each row receives the same flag.
  const isRecording = recording && key === 'record';
  const text = t(labelKey);
  // Adds the recording state to the label only; the visible text stays `text`. Without this, the
  // state would be missing from the accessible name of the row.
  const label = isRecording ? `${text}，录音中` : text;
  return (
    <SidebarItem
      collapsed={collapsed}
      label={label}
      aria-label={label}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={() => onNavigate(to)}
    >
      <NavIcon item={key} active={isCurrent} variant="sidebar" recording={isRecording}>
        <Glyph />
      </NavIcon>
      {!collapsed && text}
    </SidebarItem>
  );
}

interface ImpersonationNoteProps {
  name: string;
  collapsed: boolean;
  onExit: () => void;
}

/**
 * Stacks icon and button vertically when collapsed and leaves out the sentence. The sentence stays
 * on the container as its `aria-label`, so the narrow form still says whose account is in use.
 */
function ImpersonationNote({ name, collapsed, onExit }: ImpersonationNoteProps) {
  const text = `正在以 ${name} 的身份浏览`;
  return (
    <div
      role="note"
      aria-label={text}
      className={cn(
        'mb-1 flex items-center gap-2 rounded-md bg-warn/10 py-1.5 text-xs',
        collapsed ? 'flex-col px-1' : 'px-2.5',
      )}
    >
      <ShieldIcon size={16} className="shrink-0 text-warn" />
      {!collapsed && <span className="min-w-0 flex-1">{text}</span>}
      <IconButton
        aria-label="退出模拟身份"
        className="vl-reach size-7 rounded-md text-muted hover:text-ink"
        onClick={onExit}
      >
        <LogOutIcon size={15} />
      </IconButton>
    </div>
  );
}

/**
 * Shows the user's name with a level ring as the trigger of a menu that opens upwards. Both menu
 * items only forward an action; the menu changes no state of the page.
 */
function AccountMenu({
  account: { name },
  growth,
  collapsed,
  onAction,
}: Pick<SidebarPanelProps, 'account' | 'growth' | 'collapsed' | 'onAction'>) {
  // Joins the button to the hidden level text. The button's `aria-label` replaces its content as
  // the accessible name, so the level reaches a screen reader through this description. `useId`
  // keeps the id unique if several panels are on one page.
  const levelId = useId();
  // Keeps the value within the range that the progress bar declares: 130 becomes 100 and -5
  // becomes 0. The text and the ring below use the limited value too, so they agree.
  const progress = clamp(growth.progress, 0, 100);
  // Serves as tooltip, as value text of the progress bar and as description of the button, for
  // example "Lv3 · 36%".
  const level = `Lv${growth.level} · ${progress}%`;
  return (
    <DropdownMenu.Root modal={false}>
      <DropdownMenu.Trigger>
        <Button
          variant="ghost"
          aria-label={`打开 ${name} 的账号菜单`}
          aria-describedby={levelId}
          className={cn('h-11 gap-2 px-1 text-ink', collapsed ? 'w-11' : 'w-full justify-start')}
        >
          <span
            data-tooltip={level}
            role="progressbar"
            aria-label="成长等级经验进度"
            aria-valuemin={0}
            aria-valuemax={100}
            aria-valuenow={progress}
            aria-valuetext={level}
          >
            <XpRing name={name} progress={progress} size={26} />
          </span>
          <span id={levelId} hidden>
            {level}
          </span>
          {!collapsed && (
            <>
              <span className="min-w-0 flex-1 truncate text-left">{name}</span>
              <ChevronDownIcon size={14} className="text-muted" />
            </>
          )}
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content side="top" align="start">
        <DropdownMenu.Item onSelect={() => onAction('settings')}>
          <SettingsIcon />
          设置
        </DropdownMenu.Item>
        <DropdownMenu.Separator />
        <DropdownMenu.Item onSelect={() => onAction('logout')}>
          <LogOutIcon />
          退出登录
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}

/** Shows the sidebar of `ClassicFrame`. The parent component holds all state. */
export function SidebarPanel({
  selectedPath,
  onNavigate,
  collapsed,
  onToggle,
  account,
  growth,
  recording = false,
  hasNotifications = false,
  impersonating = false,
  onExitImpersonation,
  onAction,
}: SidebarPanelProps) {
  const { t } = useTranslation();
  // The sidebar width is handled by this hook and not by props, so the parent neither passes nor
  // resets it.
  const resize = useSidebarWidth();
  // The growth row is not part of `navItems`. It is written out below the separator and compares
  // `selectedPath` with its own route to be marked as current.
  const growthLabel = t('userMenu.growth');
  return (
    <AppSidebar
      collapsed={collapsed}
      onToggle={onToggle}
      resize={resize}
      notifications={
        <NotificationBell
          compact
          remind={false}
          label={hasNotifications ? '通知，有未读消息' : '通知'}
          hasPending={hasNotifications}
          onClick={() => onAction('notifications')}
        />
      }
      footer={
        <>
          {impersonating && (
            <ImpersonationNote
              name={account.name}
              collapsed={collapsed}
              onExit={onExitImpersonation}
            />
          )}
          <AccountMenu {...{ account, growth, collapsed, onAction }} />
        </>
      }
    >
      {navItems.map((item) => (
        <NavRow key={item.key} {...{ item, selectedPath, onNavigate, collapsed, recording }} />
      ))}
      <SidebarSeparator />
      <SidebarItem
        secondary
        collapsed={collapsed}
        label={growthLabel}
        aria-label={growthLabel}
        aria-current={selectedPath === appRoutes.growth ? 'page' : undefined}
        onClick={() => onNavigate(appRoutes.growth)}
      >
        <GiftIcon strokeWidth={1.7} />
        {!collapsed && growthLabel}
      </SidebarItem>
    </AppSidebar>
  );
}

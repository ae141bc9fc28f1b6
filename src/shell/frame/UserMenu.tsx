import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react';
import { useNavigate } from 'react-router';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/assistant/settings/assistantCapabilities.ts';
import { useAnnouncementStore } from '#features/personal/announcements/announcementStore.ts';
import { useAccountGrowth } from '#features/recording/page/accountGrowth.ts';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/session/displayName.ts';
import { useConfirmedLogout } from '#features/account/session/useConfirmedLogout.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Popover } from '#ui/base/Popover.tsx';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { useTranslation } from '#texts/texts.ts';
import { LogOutIcon } from '#ui/icons/icons.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { LanguageSwitcher } from '#ui/page/LanguageSwitcher.tsx';
import { LanguageGlyph } from '#ui/icons/navGlyphs.tsx';
import { type AccountLink, accountLinks } from './accountLinks.ts';
import { AccountXpRing } from './AccountXpRing.tsx';

const row =
  'h-9 w-full justify-start gap-2.5 px-2.5 text-sm font-normal text-ink pointer-coarse:h-10';

interface UserMenuItemProps {
  icon: ReactNode;
  onClick: () => void;
  className?: string;
  children: ReactNode;
}

export const UserMenuItem = ({ icon, onClick, className, children }: UserMenuItemProps) => (
  <Button variant="ghost" role="menuitem" className={cn(row, className)} onClick={onClick}>
    {icon}
    {children}
  </Button>
);

const Divider = () => <hr className="mx-1 my-1 border-line" />;

const usesSelect = (): boolean => document.activeElement instanceof HTMLSelectElement;

/** The keys go through the items, as in every menu. */
function moveThroughItems(event: KeyboardEvent<HTMLElement>) {
  if (usesSelect()) return;
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=menuitem]')];
  const current = items.indexOf(document.activeElement as HTMLElement);
  const next = {
    ArrowDown: (current + 1) % items.length,
    ArrowUp: current < 0 ? -1 : current - 1,
    Home: 0,
    End: -1,
  }[event.key];
  if (next === undefined) return;
  event.preventDefault();
  items.at(next)?.focus();
}

/** Closes what the pointer has left, unless it comes back at once. */
function usePointerLeave(close: () => void) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => clearTimeout(timer.current);
  useEffect(() => stay, []);
  return {
    onPointerEnter: stay,
    onPointerLeave({ pointerType }: PointerEvent) {
      stay();
      // A finger leaves whenever it is lifted, and the list of a select lies outside of the menu.
      if (pointerType === 'mouse' && !usesSelect()) timer.current = setTimeout(close, 150);
    },
  };
}

function focusMenu(event: Event) {
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus();
}

/** The foot of both sidebars: who is signed in, and everything that belongs to the account. */
export function UserMenu({ collapsed = false, workspace = false }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  const pointer = usePointerLeave(close);
  const [logout, logoutDialog] = useConfirmedLogout();
  const user = useAuthStore((session) => session.user);
  const growth = useAccountGrowth(user?.id);
  const unread = useAnnouncementStore(({ unreadCount }) => unreadCount);
  const capabilities = useAssistantCapabilities();
  const { config, load } = useAuthConfigStore();
  useEffect(() => void load(), [load]);

  const link = ({ icon: Icon, labelKey, to, state }: AccountLink, badge?: ReactNode) => (
    <UserMenuItem
      icon={<Icon size={16} strokeWidth={1.7} aria-hidden />}
      onClick={() => {
        close();
        void navigate(to, { state });
      }}
    >
      <span className="min-w-0 flex-1 truncate text-left">{t(labelKey)}</span>
      {badge}
    </UserMenuItem>
  );
  const label = t(workspace ? 'ui2.shell.workspace.personalSettings' : 'userMenu.openMenu');
  const name = getUserDisplayNameOrUsername(user) || '…';
  const level = growth && `Lv${growth.level} · ${growth.progress}%`;
  const unreadBadge = unread > 0 && (
    <span className="rounded-full bg-accent px-1.5 text-xs text-accent-foreground">{unread}</span>
  );

  return (
    <Popover.Root open={open} onOpenChange={setOpen}>
      <Tooltip label={!open && (level ?? (collapsed && t('userMenu.openMenu')))}>
        <Popover.Trigger asChild>
          <Button
            variant="ghost"
            aria-haspopup="menu"
            onPointerEnter={pointer.onPointerEnter}
            aria-label={collapsed ? label : `${label}: ${name}`}
            className={cn('h-11 gap-2 px-1 text-ink', collapsed ? 'w-11' : 'w-full justify-start')}
          >
            <AccountXpRing growth={growth} size={26} />
            {!collapsed && (
              <>
                <span className="min-w-0 flex-1 truncate text-left">{name}</span>
                <DisclosureIcon open={open} className="text-muted" />
              </>
            )}
          </Button>
        </Popover.Trigger>
      </Tooltip>
      <Popover.Content
        side="top"
        align="start"
        role="menu"
        className="max-h-[calc(100dvh-72px)] w-64 p-1"
        onOpenAutoFocus={focusMenu}
        onKeyDown={moveThroughItems}
        {...pointer}
      >
        {workspace && (
          <>
            <p className="px-2.5 pt-2 pb-1 text-xs text-faint">
              {t('ui2.shell.workspace.personalSettings')}
            </p>
            {link(accountLinks.settings)}
            {hasAssistantSettings(capabilities) && link(accountLinks.assistantSettings)}
            {link(accountLinks.appearance)}
            <Divider />
            {link(accountLinks.schedules)}
            {link(accountLinks.announcements, unreadBadge)}
            {link(accountLinks.exploration)}
          </>
        )}
        <div className={cn('flex items-center', row)}>
          <LanguageGlyph size={16} strokeWidth={1.7} aria-hidden />
          <span className="min-w-0 flex-1 truncate">{t('userMenu.language')}</span>
          <LanguageSwitcher />
        </div>
        {link(accountLinks.conferences)}
        {link(accountLinks.knowledge)}
        {isEnterpriseEdition(config) && link(accountLinks.enterpriseKnowledge)}
        {!workspace && link(accountLinks.settings)}
        {link(accountLinks.about)}
        <Divider />
        <UserMenuItem
          icon={<LogOutIcon size={16} strokeWidth={1.7} aria-hidden />}
          className="text-danger not-disabled:hover:text-danger"
          onClick={() => {
            close();
            void logout();
          }}
        >
          {t('userMenu.logout')}
        </UserMenuItem>
      </Popover.Content>
      {logoutDialog}
    </Popover.Root>
  );
}

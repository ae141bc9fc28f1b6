/*
 * Renders the account button and the menu that opens above it. `UserMenu` holds the open state,
 * which changes from two sides: the dropdown reports through `onOpenChange`, and `usePointerLeave`
 * closes the menu when the mouse has been away for a moment. The entries take their targets from
 * `accountLinks` and navigate through the command scope, which is also what signing out runs with.
 * The name, level, unread count and edition come from hooks, so the button and the entries follow
 * their changes.
 */
import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { afterUserBlocking } from '#base/userBlocking.ts';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/capabilities/assistantCapabilities.ts';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import { useAnnouncementStore } from '#features/announcements/announcementStore.ts';
import { useAccountGrowth } from '#features/growth/accountGrowth.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { SUPPORTED_LANGUAGES } from '#i18n/supportedLanguages.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { LanguageGlyph } from '#ui/icons/navGlyphs.tsx';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { LanguageChoices } from '#ui/page/LanguageChoices.tsx';
import { signOut } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { type AccountLink, accountLinks } from './accountLinks.ts';
import { AccountXpRing } from './AccountXpRing.tsx';

/** Closes the menu after the pointer has left it, unless the pointer returns at once. */
function usePointerLeave(close: () => void) {
  // The id lives in a ref, so that handlers of later renders can clear a timer that an earlier one
  // started.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => clearTimeout(timer.current);
  // The cleanup is `stay` itself, so no timer closes the menu after unmount. The function from the
  // first render is enough, because it reads the ref only when it runs.
  useEffect(() => stay, []);
  // The menu takes both handlers, but the button only the first. Moving from the menu to the
  // button within 150 ms therefore keeps the menu open, and leaving the button starts no timer.
  return {
    onPointerEnter: stay,
    onPointerLeave({ pointerType }: PointerEvent) {
      // Clears an earlier timer first, so at most one is pending and the ref holds its id.
      stay();
      // A touch fires `pointerleave` whenever the finger is lifted, so only a mouse closes the menu.
      if (pointerType === 'mouse') timer.current = setTimeout(close, 150);
    },
  };
}

/**
 * The current language stands in the row itself, so the user sees it without opening the submenu.
 * Its label comes from `SUPPORTED_LANGUAGES`, not from the translated texts.
 */
function LanguageEntry() {
  const { t, language } = useTranslation();
  return (
    <DropdownMenu.Sub>
      <DropdownMenu.SubTrigger>
        <LanguageGlyph size={16} strokeWidth={1.7} aria-hidden />
        <span className="min-w-0 flex-1 truncate">{t('userMenu.language')}</span>
        <span className="text-muted">{SUPPORTED_LANGUAGES[language].label}</span>
      </DropdownMenu.SubTrigger>
      <DropdownMenu.SubContent>
        <LanguageChoices />
      </DropdownMenu.SubContent>
    </DropdownMenu.Sub>
  );
}

interface AccountEntryProps {
  link: AccountLink;
  /**
   * Stands at the end of the row. A caller can pass `false`, which renders nothing.
   */
  badge?: ReactNode;
}

function AccountEntry({ link, badge }: AccountEntryProps) {
  const { t } = useTranslation();
  const scope = useCommandScope();
  // The icon gets a capitalised name, because JSX takes a lowercase tag for an HTML element.
  const { icon: Icon, labelKey, to, state } = link;
  return (
    <DropdownMenu.Item onSelect={() => void scope.go(to, { state })}>
      <Icon size={16} strokeWidth={1.7} aria-hidden />
      <span className="min-w-0 flex-1 truncate">{t(labelKey)}</span>
      {badge}
    </DropdownMenu.Item>
  );
}

/** Shows the signed-in user at the bottom of the sidebar, with a menu for everything about the account. */
export function UserMenu({ collapsed = false, workspace = false }) {
  const { t } = useTranslation();
  const scope = useCommandScope();
  const [open, setOpen] = useState(false);
  // The timer may call the `close` of an earlier render. That works the same, because React keeps
  // `setOpen` stable.
  const pointer = usePointerLeave(() => setOpen(false));
  const user = useAuthStore((session) => session.user);
  const growth = useAccountGrowth(user?.id);
  const unread = useAnnouncementStore(({ unreadCount }) => unreadCount);
  const capabilities = useAssistantCapabilities();
  const isEnterprise = useAuthConfigStore(({ config }) => isEnterpriseEdition(config));
  // Asks for the configuration once after mount, and leaves the moment to `afterUserBlocking`. The
  // entry for enterprise knowledge follows the store, so it can appear after the menu was first
  // rendered.
  useEffect(() => afterUserBlocking(() => void useAuthConfigStore.getState().load()), []);

  // This is the accessible name of the button, and the browser tests find the button by the
  // workspace text. Unless the sidebar is collapsed, the user's name follows after a colon.
  const label = t(workspace ? 'ui2.shell.workspace.personalSettings' : 'userMenu.openMenu');
  // `||` also replaces an empty name, which `??` would let through.
  const name = getUserDisplayNameOrUsername(user) || '…';
  // Level 3, for example, gives `Lv3 · ` and then the formatted progress. Without `growth` there
  // is no level, and the tooltip falls back to the general label if the sidebar is collapsed, or
  // to none.
  const level = growth && `Lv${growth.level} · ${formatPercent(growth.progress)}`;
  // A count of 0 makes this `false`, so the entry for announcements shows no badge.
  const unreadBadge = unread > 0 && (
    <span className="rounded-full bg-accent px-1.5 text-xs text-accent-foreground">{unread}</span>
  );

  // The menu isn't modal, because the button outside it must notice the returning pointer to
  // cancel the timer.
  return (
    <DropdownMenu.Root modal={false} open={open} onOpenChange={setOpen}>
      <DropdownMenu.Trigger>
        <Button
          variant="ghost"
          tooltip={!open && (level ?? (collapsed && t('userMenu.openMenu')))}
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
      </DropdownMenu.Trigger>
      <DropdownMenu.Content loop side="top" className="w-64" {...pointer}>
        {workspace && (
          <>
            <DropdownMenu.Label>{t('ui2.shell.workspace.personalSettings')}</DropdownMenu.Label>
            <AccountEntry link={accountLinks.settings} />
            {hasAssistantSettings(capabilities) && (
              <AccountEntry link={accountLinks.assistantSettings} />
            )}
            <AccountEntry link={accountLinks.appearance} />
            <DropdownMenu.Separator />
            <AccountEntry link={accountLinks.schedules} />
            <AccountEntry link={accountLinks.announcements} badge={unreadBadge} />
            <AccountEntry link={accountLinks.exploration} />
          </>
        )}
        <LanguageEntry />
        <AccountEntry link={accountLinks.conferences} />
        <AccountEntry link={accountLinks.knowledge} />
        {isEnterprise && <AccountEntry link={accountLinks.enterpriseKnowledge} />}
        {!workspace && <AccountEntry link={accountLinks.settings} />}
        <AccountEntry link={accountLinks.about} />
        <DropdownMenu.Separator />
        <DropdownMenu.Item danger onSelect={() => signOut.run(scope)}>
          <signOut.icon size={16} strokeWidth={1.7} />
          {t(signOut.label(scope))}
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}

/*
 * Renders a sheet from the left with the user's identity, two groups of links and a sign-out
 * button. The parent owns the open state, and entries ask it to close through onClose before they
 * navigate through the command scope. The edition in the auth config decides whether the
 * enterprise entry appears, and the growth data is passed down to the identity header.
 */
import { type ReactNode, useEffect } from 'react';
import {
  isEnterpriseEdition,
  useAuthConfigStore,
} from '#features/account/session/authConfigStore.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#features/account/user/displayName.ts';
import type { AccountGrowth } from '#features/growth/accountGrowth.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { LanguageGlyph } from '#ui/icons/navGlyphs.tsx';
import { LanguageSwitcher } from '#ui/page/LanguageSwitcher.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { signOut } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { type AccountLink, accountLinks } from './accountLinks.ts';
import { AccountXpRing } from './AccountXpRing.tsx';

/**
 * Shared by the link buttons and the language row. The latter is a plain div, because it contains
 * a control of its own.
 */
const row = 'flex h-12 w-full items-center justify-start gap-3 px-4 text-sm font-normal text-ink';

interface AccountDrawerRowProps {
  glyph: ReactNode;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The glyph is hidden from assistive technology, so the text in children names the button. The
 * tests find entries by that name.
 */
const AccountDrawerRow = ({ glyph, onClick, children }: AccountDrawerRowProps) => (
  <Button variant="ghost" className={row} onClick={onClick}>
    <span aria-hidden>{glyph}</span>
    <span className="min-w-0 flex-1 text-left">{children}</span>
    <ChevronRightIcon size={16} className="text-faint" />
  </Button>
);

function Identity({ growth }: { growth?: AccountGrowth }) {
  const { t } = useTranslation();
  const user = useAuthStore((session) => session.user);
  // Undefined stands for the highest level. With level 3, 1250 points and a next level at 2000,
  // the line reads "Lv3 · 1250 / 2000 XP". With level 9, 9000 points and no next level, it reads
  // "Lv9 · 9000 XP · " and the translated text.
  const next = growth?.nextLevelXp;
  return (
    <header className="flex items-center gap-3 px-4 pt-5 pb-4">
      <AccountXpRing growth={growth} size={44} />
      <div className="min-w-0">
        <p className="truncate text-base font-semibold">
          {getUserDisplayNameOrUsername(user) || '…'}
        </p>
        {growth && (
          <p className="text-xs text-muted">
            {`Lv${growth.level} · ${growth.totalXp}`}
            {next === undefined ? ` XP · ${t('growth.maxLevel')}` : ` / ${next} XP`}
          </p>
        )}
      </div>
    </header>
  );
}

interface AccountEntryProps {
  link: AccountLink;
  onClose: () => void;
}

function AccountEntry({ link, onClose }: AccountEntryProps) {
  const { t } = useTranslation();
  const scope = useCommandScope();
  const { icon: Icon, labelKey, to, state } = link;
  return (
    <AccountDrawerRow
      glyph={<Icon size={18} strokeWidth={1.7} />}
      onClick={() => {
        // The drawer's open state belongs to the parent and doesn't follow the route. Without this
        // call, the drawer would stay open over the new page whenever the parent remains mounted.
        onClose();
        void scope.go(to, { state });
      }}
    >
      {t(labelKey)}
    </AccountDrawerRow>
  );
}

interface AccountDrawerProps {
  open: boolean;
  onClose: () => void;
  /**
   * If undefined, the header leaves out the level line but keeps the name and the ring.
   */
  growth?: AccountGrowth;
}

/**
 * Shows the links of the user menu on the record page of the classic frame. On phones, this frame has no sidebar with a
 * user menu.
 */
export function AccountDrawer({ open, onClose, growth }: AccountDrawerProps) {
  const { t } = useTranslation();
  // Sign-out uses this scope too. Its button doesn't call onClose, so the drawer is still there
  // when the user cancels the confirmation.
  const scope = useCommandScope();
  const { config, load } = useAuthConfigStore();
  // The drawer can be mounted long before it is opened, so the config is requested on opening and
  // not on mounting. The enterprise entry may therefore appear a moment after the sheet.
  useEffect(() => {
    if (open) void load();
  }, [open, load]);

  const group = 'mx-3 mb-3 rounded-lg border border-line empty:hidden';
  return (
    <FloatingSheet
      open={open}
      onClose={onClose}
      placement="left"
      ariaLabel={t('userMenu.openMenu')}
      width="min(86vw, 340px)"
    >
      <Identity growth={growth} />
      <div className={group}>
        <AccountEntry link={accountLinks.exploration} onClose={onClose} />
        <AccountEntry link={accountLinks.conferences} onClose={onClose} />
        <AccountEntry link={accountLinks.knowledge} onClose={onClose} />
        {isEnterpriseEdition(config) && (
          <AccountEntry link={accountLinks.enterpriseKnowledge} onClose={onClose} />
        )}
      </div>
      <div className={group}>
        <AccountEntry link={accountLinks.skins} onClose={onClose} />
        <AccountEntry link={accountLinks.settings} onClose={onClose} />
        <div className={row}>
          <LanguageGlyph size={18} strokeWidth={1.7} aria-hidden />
          <span className="min-w-0 flex-1 truncate">{t('userMenu.language')}</span>
          <LanguageSwitcher />
        </div>
        <AccountEntry link={accountLinks.about} onClose={onClose} />
      </div>
      <Button
        variant="ghost"
        className="mx-3 mt-auto mb-4 h-12 justify-start gap-3 px-4 text-danger not-disabled:hover:text-danger"
        onClick={() => signOut.run(scope)}
      >
        <signOut.icon size={18} strokeWidth={1.7} aria-hidden />
        {t(signOut.label(scope))}
      </Button>
    </FloatingSheet>
  );
}

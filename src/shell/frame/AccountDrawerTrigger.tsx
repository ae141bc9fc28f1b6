/*
 * Keeps the open state of the account drawer and renders the round button together with the drawer
 * itself. Growth is fetched here once and handed to both the ring and the drawer, so they show the
 * same numbers.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useAccountGrowth } from '#features/growth/accountGrowth.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { MenuIcon } from '#ui/icons/icons.ts';
import { AccountDrawer } from './AccountDrawer.tsx';
import { AccountXpRing } from './AccountXpRing.tsx';

/** Shows the button that opens the account drawer, on the record page of the classic frame. */
export function AccountDrawerTrigger({ className }: { className?: string }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const growth = useAccountGrowth(useAuthStore(({ user }) => user?.id));
  // The button shows no text, so its accessible name carries the level: at level 3 it is the menu
  // label, " · Lv3 · " and the formatted progress. Without growth this part is empty and the menu
  // label stands alone.
  const level = growth ? ` · Lv${growth.level} · ${formatPercent(growth.progress)}` : '';
  return (
    <>
      <button
        type="button"
        aria-label={t('userMenu.openMenu') + level}
        aria-haspopup="dialog"
        aria-expanded={open}
        className={cn(
          'relative size-11 rounded-full transition-transform active:scale-94',
          className,
        )}
        onClick={() => setOpen(true)}
      >
        <AccountXpRing growth={growth} size={36} />
        <span className="absolute right-0 bottom-0 grid size-[17px] place-items-center rounded-full bg-accent text-accent-foreground">
          <MenuIcon size={10} strokeWidth={2.6} />
        </span>
      </button>
      <AccountDrawer open={open} onClose={() => setOpen(false)} growth={growth} />
    </>
  );
}

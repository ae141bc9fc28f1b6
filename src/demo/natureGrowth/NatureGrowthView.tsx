/*
 * Arranges the whole growth page: header, error notice, two columns of cards and the dialogs. The
 * data and the callbacks come from the props and are passed down to the cards, while the only
 * state kept here is the name of the open dialog. The header, the rewards card and the shortcuts
 * all set that name through open. Because there is just one name, opening a dialog replaces the
 * one before it.
 */
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import type { GrowthCentreProps } from '#features/growth/growthCentre.ts';
import { GrowthDialogs } from '#features/growth/GrowthDialogs.tsx';
import { GrowthHeaderActions } from '#features/growth/GrowthHeaderActions.tsx';
import type { GrowthHome } from '#features/growth/home.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import {
  CalendarDaysIcon,
  ClockIcon,
  GiftIcon,
  type IconComponent,
  UserPlusIcon,
} from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { LevelBenefitsCarousel } from '../growth/LevelBenefitsCarousel.tsx';
import { NatureCheckInCard } from './NatureCheckInCard.tsx';
import { natureCopy } from './natureCopy.ts';
import { NatureHero } from './NatureHero.tsx';
import { NatureRewardsCard } from './NatureRewardsCard.tsx';
import { NatureTaskList } from './NatureTaskList.tsx';
import './nature.css';

/**
 * The name 'levels' opens the FloatingSheet of this page. The name is also passed to
 * GrowthDialogs, whatever its value.
 */
type DialogName = 'calendar' | 'ledger' | 'levels';

/**
 * The data-gold styles apply as soon as the attribute exists, whatever its value. An element
 * without the highlight must therefore get undefined, which makes React leave the attribute out,
 * and not false.
 */
const shortcutLook =
  'flex items-center gap-3 rounded-md border border-line bg-panel p-3 text-left transition-colors hover:border-line-strong data-gold:border-warn data-gold:bg-warn/10';

interface ShortcutTextProps {
  icon: IconComponent;
  title: string;
  hint: string;
}

/**
 * Returns a fragment, so the icon and the text become direct children of the link or button around
 * it. The flex layout and the gap in shortcutLook depend on this.
 */
const ShortcutText = ({ icon: Icon, title, hint }: ShortcutTextProps): ReactNode => (
  <>
    <Icon size={18} className="shrink-0 text-accent" />
    <span className="grid min-w-0">
      <b className="font-medium">{title}</b>
      <small className="text-xs text-muted">{hint}</small>
    </span>
  </>
);

interface ShortcutsProps {
  home: GrowthHome;
  onOpen: (dialog: DialogName) => void;
}

/**
 * The invitation is a link because it leads to another route. The other three are buttons because
 * they open a dialog on this page.
 */
function Shortcuts({ home, onOpen }: ShortcutsProps) {
  // Counts the claims that are ready now, not the rewards of future levels. With two of them the
  // hint gets 2 and the button turns gold. With none, the hint gets 0 and the expression below
  // gives undefined, so the button keeps its normal look.
  const claimable = home.rewards.filter(({ status }) => status === 'claimable').length;
  return (
    <nav aria-label={natureCopy.more} className="grid grid-cols-2 gap-3">
      <Link to={appRoutes.growthInvite} className={shortcutLook}>
        <ShortcutText icon={UserPlusIcon} title={natureCopy.invite} hint={natureCopy.inviteHint} />
      </Link>
      <button type="button" className={shortcutLook} onClick={() => onOpen('ledger')}>
        <ShortcutText
          icon={ClockIcon}
          title={natureCopy.ledger}
          hint={natureCopy.ledgerHint(home.recent_ledger.length)}
        />
      </button>
      <button
        type="button"
        data-gold={claimable > 0 || undefined}
        className={shortcutLook}
        onClick={() => onOpen('levels')}
      >
        <ShortcutText
          icon={GiftIcon}
          title={natureCopy.benefits}
          hint={natureCopy.benefitsHint(claimable)}
        />
      </button>
      <button type="button" className={shortcutLook} onClick={() => onOpen('calendar')}>
        <ShortcutText
          icon={CalendarDaysIcon}
          title={natureCopy.calendar}
          hint={natureCopy.calendarHint}
        />
      </button>
    </nav>
  );
}

/** Shows the growth page in a nature design, with a sprout for the user's level. */
export function NatureGrowthView({ home, ...centre }: Omit<GrowthCentreProps, 'rewardSlot'>) {
  const { t } = useTranslation();
  // The rest object is also kept whole, because GrowthDialogs receives all of it. As home is not
  // part of it, home is passed separately, after the check that it exists.
  const { error, refreshing, action, onRefresh, onRetry, onCheckIn, onClaim } = centre;
  // The value undefined means that no dialog is open.
  const [dialog, setDialog] = useState<DialogName>();
  const close = () => setDialog(undefined);
  // The calendar also asks for new data when it opens, while the other dialogs show the home that
  // is already loaded. The name is set first, so the calendar does not wait for the answer.
  function open(name: DialogName) {
    setDialog(name);
    if (name === 'calendar') onRefresh();
  }
  // Three cases follow from home and error. With a home, the cards stay visible even below an
  // error notice. With neither, the skeletons stand in for the cards and aria-busy is set. With
  // only an error, the notice appears alone. An empty error string renders nothing. The dialogs
  // need a home, so before it arrives a chosen name has no visible effect.
  return (
    <div className="grid gap-4">
      <header className="flex flex-wrap items-center gap-2">
        <h1 className="min-w-0 flex-1 basis-[8rem] text-2xl font-semibold wrap-anywhere">
          {t('growth.title')}
        </h1>
        <GrowthHeaderActions
          hasHome={home !== undefined}
          refreshing={refreshing}
          onHistory={() => open('ledger')}
          onRefresh={onRefresh}
        />
      </header>
      {error && <ErrorNotice message={error} onRetry={onRetry} />}
      {(home || !error) && (
        <div
          className="grid items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]"
          aria-busy={!home || undefined}
          lang="zh-CN"
        >
          {home ? (
            <>
              <div className="grid gap-4">
                <NatureHero home={home} />
                <NatureCheckInCard {...{ home, action, refreshing, error, onCheckIn, onRefresh }} />
                <NatureTaskList tasks={home.tasks} />
              </div>
              <div className="grid gap-4">
                <NatureRewardsCard {...{ home, action, onClaim }} onAll={() => open('levels')} />
                <Shortcuts home={home} onOpen={open} />
              </div>
            </>
          ) : (
            <>
              <Skeleton className="h-96" />
              <Skeleton className="h-64" />
            </>
          )}
        </div>
      )}
      {home && (
        <>
          <GrowthDialogs {...centre} home={home} dialog={dialog} onClose={close} />
          <FloatingSheet
            open={dialog === 'levels'}
            title={t('rewardExperience.allBenefits')}
            onClose={close}
          >
            <LevelBenefitsCarousel {...{ home, action, onClaim }} />
          </FloatingSheet>
        </>
      )}
    </div>
  );
}

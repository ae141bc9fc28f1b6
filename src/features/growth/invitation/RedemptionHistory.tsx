/*
 * Shows the user's redemption history as a card that fetches its entries page by page. The list
 * hook supplies pages to LoadedView, which renders an empty state or one Redemption per entry,
 * plus a button for more while the last page names a successor. The list also refreshes on
 * revalidation, but not once further pages have been loaded.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { referralApi } from './api.ts';
import type { ReferralRedemptionItem } from './records.ts';
import { ReferralBenefitList } from './ReferralBenefitList.tsx';

/**
 * Derived from the request function, so a change to what listReferralRedemptions returns shows up
 * here as a type error.
 */
type Page = Awaited<ReturnType<typeof referralApi.listReferralRedemptions>>;

/**
 * Falls back to a dash both for a missing time and for one that formats to an empty string.
 */
const timeText = (time?: string) => (time && formatDateTime(time)) || '—';

/**
 * Renders one entry with the grants that mapReferralRedemption has already narrowed to this user's
 * role. A grant without a benefit still shows its dates, above which the benefit list stays empty.
 */
function Redemption({ item }: { item: ReferralRedemptionItem }) {
  const { t } = useTranslation();
  // The role arrives as a plain number, and 1 is the inviter. Any other number gets the text for a
  // redeemed code.
  const isInviter = item.role === 1;
  return (
    <li className="grid gap-3 border-t border-line py-4 text-sm">
      <div>
        <h3 className="font-semibold wrap-anywhere">{item.campaign}</h3>
        <p className="text-muted">
          {t(isInviter ? 'invitation.referral.invited' : 'invitation.referral.redeemed')}
          {' · '}
          {timeText(item.redeemedAt)}
        </p>
      </div>
      {item.grants.length > 0 && (
        <div className="grid gap-2">
          <h4 className="text-xs text-muted">{t('invitation.referral.received')}</h4>
          {item.grants.map(({ id, benefit, validFrom, expiresAt }) => (
            <div key={id}>
              <ReferralBenefitList items={benefit ? [benefit] : []} />
              <small className="ml-6.5 text-xs text-muted">
                {t('invitation.referral.validFrom', { date: timeText(validFrom) })}
                {' · '}
                {expiresAt
                  ? t('invitation.referral.until', { date: timeText(expiresAt) })
                  : t('invitation.referral.permanent')}
              </small>
            </div>
          ))}
        </div>
      )}
    </li>
  );
}

/** Lists the codes that the user has redeemed, and the friends who have redeemed the user's code. */
export function RedemptionHistory() {
  const { t } = useTranslation();
  // The first call has no loaded page and therefore sends an empty token. Later calls pass on the
  // token of the page before, and an empty `next` marks the end.
  const list = useLoadedList(
    'redemptions',
    (loadedPage?: Page) => referralApi.listReferralRedemptions(loadedPage?.next ?? ''),
    ({ id }) => id,
  );
  // A friend may have redeemed the user's code since the list was loaded.
  useRevalidation(list.refresh, { canRefresh: () => !list.hasLoadedMore });
  return (
    <section className="vl-card grid gap-4 p-6">
      <h2 className="text-base font-semibold">{t('invitation.referral.history')}</h2>
      <LoadedView loaded={list} variant="inline">
        {({ items, next }) =>
          items.length === 0 ? (
            <EmptyState compact title={t('invitation.referral.empty')} />
          ) : (
            <>
              <ul className="-mb-4">
                {items.map((item) => (
                  <Redemption key={item.id} item={item} />
                ))}
              </ul>
              {next && <MoreButton list={list} label={t('invitation.referral.more')} />}
            </>
          )
        }
      </LoadedView>
    </section>
  );
}

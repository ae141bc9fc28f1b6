/*
 * Shows a card that invites the user to share an invitation link. `useInvitationWorkspace`
 * supplies the loaded data, the state of the rules sheet and the function that copies the link,
 * and the card only decides what to show for them. The picture and the link to the details don't
 * depend on the data, so they are there during loading and after a failure.
 */
import { useId } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { LinkIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { ReferralOfferRules } from './invitation/ReferralOfferRules.tsx';
import { useInvitationWorkspace } from './invitation/useInvitationWorkspace.ts';

/** Shows what an invitation brings, and copies the user's invitation link. */
export function ExplorationInviteAside() {
  const { t } = useTranslation();
  // Connects the heading with the `aside`, so that screen readers announce the card by its title.
  const titleId = useId();
  // `data` may be undefined, so the copy button stays disabled until there is data that says
  // invitations are accepted. The rules button needs an offer instead, and so can work while
  // copying is disabled.
  const { invitation, data, rules, setRules, copy } = useInvitationWorkspace();
  const { error, loading, reload } = invitation;
  // A failure can occur with or without data. Without data, the error view takes the place of the
  // text. With data from an earlier load, the text stays and a notice with a retry button is added
  // below it. The skeleton appears only while loading with neither data nor an error.
  const failed = error !== undefined;
  return (
    <aside aria-labelledby={titleId} className="vl-card flex flex-col gap-4 p-6 text-sm">
      <h2 id={titleId} className="text-xl font-semibold">
        {t('invitation.title')}
      </h2>
      {!data && loading && !failed && <Skeleton className="h-12" />}
      {!data && failed && <LoadFailedView variant="inline" cause={error} onRetry={reload} />}
      {data && (
        <p className="text-muted">{data.offer?.description || t('invitation.ruleSummary')}</p>
      )}
      {data && !data.accepting && <p>{t('invitation.referral.unavailable')}</p>}
      {data && failed && (
        <ErrorNotice message={t('ui2.exploration.inviteUnavailable')} onRetry={reload} />
      )}
      <img
        src="/images/rewards/exploration-gift.webp"
        width={640}
        height={640}
        alt=""
        className="mx-auto my-auto aspect-square w-full max-w-56 object-contain"
      />
      <div className="grid gap-2">
        <Button variant="secondary" disabled={!data?.accepting} onClick={() => void copy(true)}>
          <LinkIcon size={16} />
          {t('ui2.exploration.copyLink')}
        </Button>
        <div className="grid pointer-coarse:gap-3">
          <Button variant="ghost" size="sm" disabled={!data?.offer} onClick={() => setRules(true)}>
            {t('invitation.rules')}
          </Button>
          <Button asChild variant="ghost" size="sm">
            <Link to={appRoutes.growthInvite}>{t('ui2.exploration.inviteDetails')}</Link>
          </Button>
        </div>
      </div>
      <FloatingSheet open={rules} onClose={() => setRules(false)} title={t('invitation.rules')}>
        {data?.offer && <ReferralOfferRules offer={data.offer} />}
      </FloatingSheet>
    </aside>
  );
}

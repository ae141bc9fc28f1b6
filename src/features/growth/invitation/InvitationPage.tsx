/*
 * Lays out the invitation page: the user's own code, the offer, a card for a friend's code, and
 * the history of redemptions. All data and actions come from `useInvitationWorkspace`, and the
 * page passes them down as props without keeping state itself. The refresh button, a successful
 * redemption and an outdated offer all end in the same `renew`. The rules open in a sheet whose
 * open state is also part of the workspace.
 */
import { Fragment } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { CopyIcon, LinkIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { BackButton } from '#ui/page/BackButton.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { ReferralOfferView } from './records.ts';
import { RedeemCard } from './RedeemCard.tsx';
import { RedemptionHistory } from './RedemptionHistory.tsx';
import { ReferralBenefitList } from './ReferralBenefitList.tsx';
import { ReferralOfferRules } from './ReferralOfferRules.tsx';
import { useInvitationWorkspace } from './useInvitationWorkspace.ts';

/** Shows the user's invitation code in groups of four letters, with buttons that copy the code or a link. */
function CodeCard({ code, copy }: { code: string; copy: (asLink: boolean) => void }) {
  // The pattern below cuts the code into groups of up to four characters, so "ABCDEFGHIJ" becomes
  // "ABCD", "EFGH" and "IJ". An empty code matches nothing and gives null, which the optional call
  // turns into an empty element. The gaps are margins and `<wbr>` marks, so a long code can wrap
  // between groups without extra characters in the text. `copy(false)` asks for the code, and
  // `copy(true)` for the link.
  const { t } = useTranslation();
  return (
    <section className="vl-card grid content-start gap-4 p-6">
      <h2 className="text-xl font-semibold">{t('invitation.hero')}</h2>
      <div className="grid gap-1.5">
        <span className="text-xs text-muted">{t('invitation.referral.code')}</span>
        <div className="flex flex-wrap items-center gap-2 rounded-md bg-surface py-2 pr-2 pl-4">
          <code className="min-w-0 flex-auto text-lg font-semibold tracking-wider">
            {code.match(/.{1,4}/g)?.map((letters, index) => (
              <Fragment key={index}>
                <span className="mr-1.5">{letters}</span>
                <wbr />
              </Fragment>
            ))}
          </code>
          <Button variant="ghost" size="sm" onClick={() => copy(false)}>
            <CopyIcon size={15} />
            {t('invitation.referral.copy')}
          </Button>
        </div>
      </div>
      <Button onClick={() => copy(true)}>
        <LinkIcon size={16} />
        {t('invitation.referral.share')}
      </Button>
      <p className="text-xs text-muted">{t('invitation.referral.steps')}</p>
    </section>
  );
}

interface OfferCardProps {
  /**
   * If undefined, the card shows its heading without benefits or the button for the rules.
   */
  offer?: ReferralOfferView;
  /**
   * Independent of the offer: if false, the notice appears below the benefits, which stay visible.
   */
  accepting: boolean;
  onRules: () => void;
}

/** Shows what an invitation brings to the user and to the friend. */
function OfferCard({ offer, accepting, onRules }: OfferCardProps) {
  const { t } = useTranslation();
  return (
    <section className="vl-card grid content-start gap-4 p-6">
      <h2 className="text-base font-semibold">{t('invitation.referral.offer')}</h2>
      {offer && (
        <>
          <div className="grid gap-1 text-sm">
            <h3 className="font-medium wrap-anywhere">{offer.name}</h3>
            <p className="text-muted">{offer.description}</p>
          </div>
          <div className="grid gap-4 sm:grid-cols-2">
            <div className="grid content-start gap-2">
              <h4 className="text-xs text-muted">{t('invitation.referral.inviter')}</h4>
              <ReferralBenefitList items={offer.inviter} />
            </div>
            <div className="grid content-start gap-2">
              <h4 className="text-xs text-muted">{t('invitation.referral.redeemer')}</h4>
              <ReferralBenefitList items={offer.redeemer} />
            </div>
          </div>
          <Button variant="secondary" size="sm" className="justify-self-start" onClick={onRules}>
            {t('invitation.rules')}
          </Button>
        </>
      )}
      {!accepting && <Notice>{t('invitation.referral.unavailable')}</Notice>}
    </section>
  );
}

/** Lets the user invite friends, or redeem the code of a friend. */
export default function InvitationPage() {
  const { t } = useTranslation();
  // The parts used below fall into two groups: `invitation` describes the running or failed
  // request, while `data` holds what can be shown.
  const workspace = useInvitationWorkspace();
  const { userId, invitation, data, rules, setRules, refresh, copy, renew } = workspace;
  const { loading, error, reload } = invitation;

  // The states can overlap. The skeleton appears while there is no data yet; during a later load,
  // the old cards stay and the refresh icon is busy. An error is shown above the cards and doesn't
  // replace them. The key of the redeem card makes it mount again for another user, which it needs
  // because it reads the pending redemption at mounting. `userId!` relies on data being there only
  // with a known user. The key of the history joins user and counter: from "1 0" to "1 1", it
  // mounts again and loads anew.
  return (
    <PageFrame>
      <PageHeader
        title={t('invitation.referral.title')}
        breadcrumb={[{ label: t('ui2.exploration.title'), to: appRoutes.growth }]}
        leading={<BackButton label={t('common.back')} onClick={() => goBackTo(appRoutes.growth)} />}
        actions={
          <IconButton
            aria-label={t('invitation.refresh')}
            disabled={loading}
            className="vl-reach grid size-9 place-items-center rounded-md text-muted hover:bg-surface hover:text-ink"
            onClick={renew}
          >
            <AnimatedIcon kind="refresh" size={18} busy={loading} />
          </IconButton>
        }
      />
      {error !== undefined && <LoadFailedView variant="inline" cause={error} onRetry={reload} />}
      {!data && loading && <Skeleton className="h-64" />}
      {data && (
        <>
          <div className="grid gap-4 md:grid-cols-2">
            <CodeCard code={data.code} copy={(asLink) => void copy(asLink)} />
            <OfferCard
              offer={data.offer}
              accepting={data.accepting}
              onRules={() => setRules(true)}
            />
          </div>
          <RedeemCard
            key={userId}
            userId={userId!}
            accepting={data.accepting}
            onRedeemed={renew}
            onOutdated={renew}
          />
        </>
      )}
      {/*
       * Render the history only when the parts above have their final height, so that it doesn't jump. `refresh` is a
       * number that changes when the history has to load again.
       */}
      {(data || error !== undefined) && <RedemptionHistory key={`${userId} ${refresh}`} />}
      <FloatingSheet open={rules} onClose={() => setRules(false)} title={t('invitation.rules')}>
        {data?.offer && <ReferralOfferRules offer={data.offer} />}
      </FloatingSheet>
    </PageFrame>
  );
}

/*
 * Renders one line for a benefit and decides between a claim button, a status text and neither.
 * The decision rests on the user's grant for this benefit, which is looked up in the milestone's
 * progress. Without a grant, the line is muted and merely tells what can be earned.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useIsPast } from '#ui/environment/useIsPast.ts';
import { activityAction, isOtherRunning } from '../growthAction.ts';
import type { ActivityActions } from './activityActions.ts';
import { BenefitIcon } from './activityIcons.ts';
import { activityBenefitText } from './benefitText.ts';
import type { ActivityBenefitRecord, ActivityMilestoneProgress } from './records.ts';

interface ActivityBenefitRowProps extends ActivityActions {
  benefit: ActivityBenefitRecord;
  progress: ActivityMilestoneProgress;
}

/** Shows a benefit of a milestone, with its status or the button that claims it. */
export function ActivityBenefitRow({
  benefit,
  progress,
  action,
  readOnly,
  onClaim,
}: ActivityBenefitRowProps) {
  const { t } = useTranslation();
  // Benefits describe the offer and grants what the user got, so they are matched by `benefit_id`.
  // Claiming uses the `grant_id` instead.
  const grant = progress.grants.find((each) => each.benefit.benefit_id === benefit.benefit_id);
  const isTooLate = useIsPast(grant?.claim_deadline);
  // The record can still say 'claimable' after its deadline has passed. Treating it as 'expired'
  // here replaces the button with the status text without waiting for new data.
  const status = grant?.status === 'claimable' && isTooLate ? 'expired' : grant?.status;
  const recipients = {
    referral_inviter: t('activityCenter.recipientInviter'),
    referral_invitee: t('activityCenter.recipientInvitee'),
    participant: '',
    unspecified: '',
  };
  // An empty description falls back to the generated text because of `||`. The filter drops empty
  // parts, so a 'participant' benefit gets no trailing separator.
  const details = [
    benefit.description || activityBenefitText(t, benefit),
    recipients[benefit.recipient],
  ].filter(Boolean);

  return (
    <div className={cn('flex items-center gap-2 text-xs', !grant && 'text-muted')}>
      <BenefitIcon size={14} className={cn('shrink-0', grant ? 'text-accent' : 'text-faint')} />
      <p className="min-w-0 flex-1 wrap-anywhere">
        <b className="font-medium">{benefit.name}</b>
        {details.length > 0 && <span className="ml-1.5 text-muted">{details.join(' · ')}</span>}
      </p>
      {grant && status === 'claimable' && (
        <Button
          size="sm"
          disabled={readOnly || isOtherRunning(action, activityAction(grant.grant_id))}
          loading={action === activityAction(grant.grant_id)}
          onClick={() => onClaim(grant.grant_id)}
        >
          {t('activityCenter.claim')}
        </Button>
      )}
      {status && status !== 'claimable' && (
        <span className="text-muted">{t(`activityCenter.status.${status}`)}</span>
      )}
    </div>
  );
}

/*
 * Renders the control that moves a milestone forward: a check-in button, or a link to the page
 * where the work is done. The caller passes the completion rule and the status, and the component
 * itself decides whether to render anything.
 */
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { useTranslation } from '#texts/texts.ts';
import { checkInAction, type GrowthActionToken } from '../growthAction.ts';
import type { ActivityMilestoneProgress, MilestoneCompletionRecord } from './records.ts';
import { isStageOpen } from './stage.ts';

/**
 * Has no entry for 'check_in', which is handled by a button, or for 'unspecified', which renders
 * nothing.
 */
const places = {
  moment: appRoutes.record,
  ai_question: appRoutes.chat,
  referral: appRoutes.growthInvite,
};

interface ActivityStageActionProps {
  completion: MilestoneCompletionRecord;
  status: ActivityMilestoneProgress['status'];
  action: GrowthActionToken;
  checkedIn: boolean;
  readOnly: boolean;
  onCheckIn: () => void;
}

/** The one thing that brings a stage on. */
export function ActivityStageAction({
  completion,
  status,
  action,
  checkedIn,
  readOnly,
  onCheckIn,
}: ActivityStageActionProps) {
  const { t } = useTranslation();
  const { kind } = completion;
  // Besides hiding the control, the test of `kind` narrows its type, so that the lookup in
  // `places` below compiles.
  if (readOnly || kind === 'unspecified' || !isStageOpen(completion, status)) return null;
  if (kind === 'check_in')
    return (
      <Button size="sm" disabled={checkedIn} loading={action === checkInAction} onClick={onCheckIn}>
        {t(checkedIn ? 'growth.checkedIn' : 'activityCenter.action.check_in')}
      </Button>
    );
  return (
    <Button asChild size="sm" variant="secondary">
      <Link to={places[kind]}>
        {t(`activityCenter.action.${kind}`)}
        <ChevronRightIcon size={14} />
      </Link>
    </Button>
  );
}

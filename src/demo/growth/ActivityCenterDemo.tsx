/*
 * Feeds the activity center with a made-up campaign of three steps that needs no server. The two
 * controls above it hold all the state: whether the visitor has checked in, and the status of the
 * first step. The campaign is built anew in every render, so a change of status or language shows
 * at once. Checking in inside the center sets the same state as the checkbox, and claiming does
 * nothing.
 */
import { useState } from 'react';
import { ActivityCenter } from '#features/growth/activities/ActivityCenter.tsx';
import type {
  ActivityMilestoneProgress,
  UserActivityRecord,
} from '#features/growth/activities/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';

/**
 * Feeds both the type below and the options of the select field. Each value needs a text under
 * activityCenter.status.
 */
const statuses = ['available', 'in_progress', 'completed', 'locked', 'expired'] as const;
type Status = (typeof statuses)[number];

/**
 * Fills in the fields that are the same for all sample steps, so callers give just what differs.
 * The opening day equals the sequence number: step 2 opens on day 2. No step has benefits, grants
 * or a completion time.
 */
const milestone = (
  about: Pick<
    ActivityMilestoneProgress['milestone'],
    'milestone_id' | 'sequence' | 'name' | 'completion'
  >,
  progress: Pick<ActivityMilestoneProgress, 'status' | 'current_count' | 'distinct_local_days'>,
): ActivityMilestoneProgress => ({
  milestone: {
    ...about,
    description: '',
    opens_on_day: about.sequence,
    closes_after_day: undefined,
    benefits: [],
  },
  completed_at: undefined,
  grants: [],
  ...progress,
});

/** Shows a sample campaign. The visitor can choose the status of its first step. */
export function ActivityCenterDemo() {
  const { t } = useTranslation();
  // Independent of the status below: checking in doesn't complete the first step.
  const [checkedIn, setCheckedIn] = useState(true);
  const [status, setStatus] = useState<Status>('available');
  // The counts must agree with each status. The first step counts 1 of 1 when completed and 0 for
  // the other statuses, the second is completed with 2 of 2, and the third stays locked at 0.
  const campaign: UserActivityRecord = {
    cycle_key: undefined,
    next_cycle_at: undefined,
    campaign_id: 'demo-activity',
    template_id: 'demo-template',
    template_version: '1',
    name: t('activityCenter.eyebrow'),
    description: '',
    status: 'in_progress',
    enrolled_at: undefined,
    started_at: undefined,
    ends_at: undefined,
    milestones: [
      milestone(
        {
          milestone_id: 'demo-check-in',
          sequence: 1,
          name: t('activityCenter.action.check_in'),
          completion: { kind: 'check_in', target_count: 1, distinct_local_days: 0 },
        },
        { status, current_count: status === 'completed' ? 1 : 0, distinct_local_days: 0 },
      ),
      milestone(
        {
          milestone_id: 'demo-record',
          sequence: 2,
          name: t('activityCenter.action.moment'),
          completion: {
            kind: 'moment',
            target_count: 2,
            distinct_local_days: 0,
            actions: ['any_valid'],
            min_duration_seconds: 0,
            require_summary: false,
          },
        },
        { status: 'completed', current_count: 2, distinct_local_days: 1 },
      ),
      milestone(
        {
          milestone_id: 'demo-invite',
          sequence: 3,
          name: t('activityCenter.action.referral'),
          completion: {
            kind: 'referral',
            target_count: 1,
            distinct_local_days: 0,
            trigger: 'registration',
            qualify_within_days: 7,
          },
        },
        { status: 'locked', current_count: 0, distinct_local_days: 0 },
      ),
    ],
  };
  // The fixed width applies to the last child of the control row, so the select field has to stay
  // last.
  return (
    <div id="activity-center-demo" className="grid gap-3">
      <div className="flex flex-wrap items-center gap-4 [&>:last-child]:w-44">
        <Checkbox checked={checkedIn} onChange={setCheckedIn}>
          {t('growth.checkedIn')}
        </Checkbox>
        <SelectField
          aria-label={t('activityCenter.progress')}
          value={status}
          options={statuses.map((value) => ({ value, label: t(`activityCenter.status.${value}`) }))}
          onChange={setStatus}
        />
      </div>
      <ActivityCenter
        activities={[campaign]}
        checkedIn={checkedIn}
        action={undefined}
        onCheckIn={() => setCheckedIn(true)}
        onClaim={() => {}}
      />
    </div>
  );
}

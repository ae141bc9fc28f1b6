import './workspace.css';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { type GuideTarget, guideMark } from '../../guideMark.ts';
import { useManageDialogQuery } from '../useManageDialogQuery.ts';
import { ConferencePublishToggle } from './ConferencePublishToggle.tsx';
import type { ManageProps } from './manageActions.ts';
import { ManageSchedule, type ManageScheduleProps } from './ManageSchedule.tsx';
import { parseScheduleFilter } from './scheduleFilter.ts';
import { VenuesManager } from './VenuesManager.tsx';

interface ManageConferenceWorkspaceProps {
  manage: ManageProps;
  more?: ManageScheduleProps['more'];
  /** Stand in the page's header. */
  actions?: ReactNode;
  /** Says why what is shown may be out of date. */
  error?: ReactNode;
  /** What the guide points at. */
  guideTarget?: GuideTarget;
}

/** How far a conference is, and whether the public sees it. */
function ConferenceStatus({
  manage: { conference, sessions, pending, onSetConferenceStatus },
  guideTarget,
}: {
  manage: ManageProps;
  guideTarget?: GuideTarget;
}) {
  const { t } = useTranslation();
  const isPublished = conference.status === 'published';
  // Of the sessions that are still to be read, only their number is known.
  const atLeast = (known: typeof sessions) =>
    sessions.length < conference.session_count ? `${known.length}+` : known.length;
  const facts = [
    ['conference.manage.sessionTotal', conference.session_count],
    [
      'conference.manage.sessionPublishedTotal',
      atLeast(sessions.filter(({ published }) => published)),
    ],
    ['conference.manage.minutesTotal', atLeast(sessions.filter(({ has_minutes }) => has_minutes))],
    ['conference.manage.location', conference.location],
    ['conference.manage.timeZone', conference.time_zone],
  ] as const;
  return (
    <section
      aria-label={t('conference.manage.statusLabel')}
      {...guideMark('conference-publish', guideTarget, 'vl-manage-status')}
    >
      <dl>
        {facts.map(
          ([label, value]) =>
            value !== '' && (
              <div key={label}>
                <dt>{t(label)}</dt>
                <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
      <div className="flex flex-wrap items-center gap-3">
        <Badge tone={isPublished ? 'accent' : 'neutral'}>
          {t(isPublished ? 'conference.manage.statusPublished' : 'conference.manage.statusDraft')}
        </Badge>
        <ConferencePublishToggle
          conference={conference}
          pending={pending}
          onChange={onSetConferenceStatus}
        />
      </div>
      {!isPublished && <p>{t('conference.manage.draftHint')}</p>}
    </section>
  );
}

/** Where an organizer prepares a conference: its halls, its sessions and their broadcasts. */
export function ManageConferenceWorkspace({
  manage,
  more,
  actions,
  error,
  guideTarget,
}: ManageConferenceWorkspaceProps) {
  const { t } = useTranslation();
  const dialogs = useManageDialogQuery();
  const { conference, venues } = manage;
  const { name, organizer_display_name } = conference;
  const wanted = dialogs.query.get('venue');
  const filter = parseScheduleFilter(wanted, venues);
  const isGone = wanted !== null && /^\d+$/.test(wanted) && filter === 'all';
  const showAll = useEffectEvent(() => dialogs.update({ venue: 'all' }, true));
  useEffect(() => {
    if (isGone) showAll();
  }, [isGone]);

  return (
    <PageFrame width="wide">
      <PageHeader
        className="vl-conference-head"
        title={<span {...guideMark('conference', guideTarget)}>{name}</span>}
        titleText={name}
        description={organizer_display_name}
        actions={actions}
        breadcrumb={[{ label: t('userMenu.conferences'), to: appRoutes.conferenceOrganizer }]}
      />
      {error}
      <ConferenceStatus manage={manage} guideTarget={guideTarget} />
      <div className="vl-manage-columns">
        <VenuesManager
          manage={manage}
          dialogs={dialogs}
          filter={filter}
          guideTarget={guideTarget}
        />
        <ManageSchedule
          manage={manage}
          dialogs={dialogs}
          filter={filter}
          more={more}
          guideTarget={guideTarget}
        />
      </div>
    </PageFrame>
  );
}

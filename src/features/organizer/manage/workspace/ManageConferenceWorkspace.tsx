import './workspace.css';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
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
  return (
    <section
      aria-label={t('conference.manage.statusLabel')}
      {...guideMark('conference-publish', guideTarget, 'vl-manage-status')}
    >
      <StatList>
        <Stat label={t('conference.manage.sessionTotal')} value={conference.session_count} />
        <Stat
          label={t('conference.manage.sessionPublishedTotal')}
          value={atLeast(sessions.filter(({ published }) => published))}
        />
        <Stat
          label={t('conference.manage.minutesTotal')}
          value={atLeast(sessions.filter(({ has_minutes }) => has_minutes))}
        />
      </StatList>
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
  const { name, organizer_display_name, location, time_zone } = conference;
  const wanted = dialogs.query.get('venue');
  const filter = parseScheduleFilter(wanted, venues);
  const isGone = wanted !== null && /^\d+$/.test(wanted) && filter === 'all';
  const showAll = useEffectEvent(() => dialogs.update({ venue: 'all' }, true));
  useEffect(() => {
    if (isGone) showAll();
  }, [isGone]);

  const facts = [
    ['conference.manage.location', location],
    ['conference.manage.timeZone', time_zone],
    ['conference.manage.organizerName', organizer_display_name],
  ] as const;
  return (
    <PageFrame width="wide">
      <PageHeader
        title={<span {...guideMark('conference', guideTarget)}>{name}</span>}
        titleText={name}
        description={organizer_display_name}
        actions={actions}
        breadcrumb={[{ label: t('userMenu.conferences'), to: appRoutes.conferenceOrganizer }]}
      />
      {error}
      <ConferenceStatus manage={manage} guideTarget={guideTarget} />
      <div className="vl-manage-columns">
        <div className="vl-manage-columns__side">
          <VenuesManager
            manage={manage}
            dialogs={dialogs}
            filter={filter}
            guideTarget={guideTarget}
          />
          <dl className="vl-manage-facts">
            {facts.map(
              ([label, value]) =>
                value && (
                  <div key={label}>
                    <dt>{t(label)}</dt>
                    <dd>{value}</dd>
                  </div>
                ),
            )}
          </dl>
        </div>
        <PageSection title={t('conference.manage.venueSchedule')}>
          <ManageSchedule
            manage={manage}
            dialogs={dialogs}
            filter={filter}
            more={more}
            guideTarget={guideTarget}
          />
        </PageSection>
      </div>
    </PageFrame>
  );
}

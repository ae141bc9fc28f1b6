/*
 * Lays out the workspace: a header, the status of the conference, and two columns with the venues
 * and the schedule. The data and actions arrive in `manage`, so the same view serves any source
 * that provides them. The open dialog and the chosen venue live in the query of `dialogs`, which
 * both columns share. The venue parameter is parsed into one filter here, so the two columns can't
 * disagree about it, and a parameter that names a missing venue is replaced by "all".
 */
import './workspace.css';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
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
  /**
   * Passed on to the schedule, which shows a button for further sessions if this is set.
   */
  more?: ManageScheduleProps['more'];
  /** Buttons for the header of the page. */
  actions?: ReactNode;
  /** A message that the data may be out of date. */
  error?: ReactNode;
  /** The element that the guide highlights. */
  guideTarget?: GuideTarget;
}

/** Shows the main facts about a conference, and whether it is published. */
function ConferenceStatus({
  manage: { conference, sessions, pending, onSetConferenceStatus },
  guideTarget,
}: {
  manage: ManageProps;
  guideTarget?: GuideTarget;
}) {
  const { t } = useTranslation();
  const isPublished = conference.status === 'published';
  // Some sessions may not be loaded yet, so show a minimum such as "3+".
  const atLeast = (listed: typeof sessions) =>
    sessions.length < conference.session_count ? `${listed.length}+` : listed.length;
  // The total comes from the conference and is exact, whereas the other two counts cover loaded
  // sessions only. With 20 of 25 sessions loaded and 3 of them published, the list shows 25 and
  // "3+". An empty location or time zone is left out below, but a count of 0 is shown, because
  // only an empty text is skipped.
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

/** Shows the workspace in which an organizer prepares a conference: its venues, sessions and broadcasts. */
export function ManageConferenceWorkspace({
  manage,
  more,
  actions,
  error,
  guideTarget,
}: ManageConferenceWorkspaceProps) {
  const { t } = useTranslation();
  // Called once here and handed down, because outside the manage page the query lives in the state
  // of this hook, and a second call would have a separate one.
  const dialogs = useManageDialogQuery();
  const { conference, venues } = manage;
  const { name, organizer_display_name } = conference;
  const requestedVenue = dialogs.query.get('venue');
  const filter = parseScheduleFilter(requestedVenue, venues);
  // The filter is "all" if the venue in the URL has been deleted.
  const isVenueGone = requestedVenue !== null && /^\d+$/.test(requestedVenue) && filter === 'all';
  // Replaces the history entry, so that going back doesn't lead to the venue that is gone. As an
  // effect event, it uses the latest `dialogs` without making the effect depend on them.
  const showAll = useEffectEvent(() => dialogs.update({ venue: 'all' }, { replace: true }));
  // If the URL says "12" and there is no venue 12, the parameter becomes "all". That text isn't a
  // number, so `isVenueGone` turns false and the effect doesn't repeat.
  useEffect(() => {
    if (isVenueGone) showAll();
  }, [isVenueGone]);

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

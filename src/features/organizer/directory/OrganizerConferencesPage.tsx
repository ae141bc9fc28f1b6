/*
 * Renders the organizer's conferences as a searchable list beside a preview of the selected one.
 * The page calls a single hook that holds the search text and the selection, and hands its result
 * down whole, so the search field, the rows and the preview read the same state. The list from
 * LoadedView is used only for the total, while the rows come from the filtered list of the hook.
 * Opening a row changes the selection in the hook, and the preview follows from it with the next
 * render.
 */
import '#features/conference/directory/directory.css';
import { useRef } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { conferenceDescriptionDigest } from '#features/conference/descriptionDigest.ts';
import { ConferenceAction } from '#features/conference/frame/ConferenceAction.tsx';
import { ConferenceCover } from '#features/conference/frame/ConferenceCover.tsx';
import { ConferenceIdentity } from '#features/conference/frame/ConferenceIdentity.tsx';
import { ConferenceShell } from '#features/conference/frame/ConferenceShell.tsx';
import { ConferenceSkeleton } from '#features/conference/frame/ConferenceSkeleton.tsx';
import { scrollSmoothlyTo } from '#features/conference/scrollSmoothlyTo.ts';
import { ConferenceShareMenu } from '#features/conference/sharing/ConferenceShareMenu.tsx';
import { useConferenceLink } from '#features/conference/useConferenceLink.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import {
  ArrowLeftIcon,
  CalendarDaysIcon,
  ExternalLinkIcon,
  EyeIcon,
  GraduationCapIcon,
  SearchXIcon,
  SettingsIcon,
} from '#ui/icons/icons.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useOrganizerConferences } from './useOrganizerConferences.ts';

/**
 * Returns the key of a text and not the text itself, so callers pass it through `t`. Any status
 * other than 'published' gets the draft key, so a further status would be shown as a draft until
 * it has its own case here.
 */
const statusText = ({ status }: ConferenceRecord) =>
  status === 'published' ? 'conference.manage.statusPublished' : 'conference.manage.statusDraft';

/** Shows the selected conference, with links to its management and its public page. */
function OwnConference({ conference }: { conference: ConferenceRecord }) {
  const { t } = useTranslation();
  // Gives the props of a link for a route, which is why the result is spread into the actions
  // below.
  const linkTo = useConferenceLink();
  // The slug builds both addresses and is also the key of the share menu. Selecting another
  // conference therefore mounts a new menu, and no state of the old one carries over. The link to
  // the public page depends on `status` and is rendered only for 'published'.
  const { slug, name, description, status } = conference;
  return (
    <PageSection title={name} meta={t(statusText(conference))}>
      <ConferenceIdentity
        conference={conference}
        description={conferenceDescriptionDigest(description).summary}
      />
      <div className="flex flex-wrap items-center gap-2 pt-2">
        <ConferenceAction {...linkTo(appRoutes.conferenceManage(slug))} emphasis="primary">
          <SettingsIcon size={14} />
          {t('conference.manage.openWorkspace')}
        </ConferenceAction>
        <ConferenceShareMenu key={slug} conference={conference} />
        {status === 'published' && (
          <ConferenceAction {...linkTo(appRoutes.conference(slug))}>
            <ExternalLinkIcon size={14} />
            {t('conference.manage.viewPublic')}
          </ConferenceAction>
        )}
      </div>
    </PageSection>
  );
}

/**
 * Fills the preview when nothing is selected. As the hook falls back to the first match, that
 * happens only when no conference is found. An empty query matches every conference, so without a
 * search the reason can only be that there are none at all, which calls for the other text and a
 * hint.
 */
function NoConference({ isSearching }: { isSearching: boolean }) {
  const { t } = useTranslation();
  return isSearching ? (
    <EmptyState icon={SearchXIcon} title={t('conference.manage.noMatchingMine')} />
  ) : (
    <EmptyState
      icon={CalendarDaysIcon}
      title={t('conference.manage.noConferences')}
      hint={t('conference.manage.noConferencesHint')}
    />
  );
}

/**
 * Derived from the hook, so a field that is added or renamed there needs no second declaration
 * here.
 */
type Directory = ReturnType<typeof useOrganizerConferences>;

/**
 * Takes the hook's result as a prop, because calling the hook again here would create a second
 * search and selection apart from the page's. `total` counts the loaded conferences and not the
 * matches: with 12 conferences of which 3 match, the line above the list still says 12.
 */
function OwnDirectory({ directory, total }: { directory: Directory; total: number }) {
  const { t } = useTranslation();
  // Can be missing, hence the `?.` below. The email stands in for a username that is missing or
  // empty, since `||` passes over an empty string too.
  const user = useAuthStore((store) => store.user);
  // `selected` is taken out of `found`, so a row can tell by `===` whether it is the selected one,
  // without comparing ids.
  const { search, setSearch, isSearching, found, selected, select } = directory;
  // Refers to the wrapper of the preview, which is rendered whether or not a conference is
  // selected. So the element exists by the time a row can be opened.
  const details = useRef<HTMLDivElement>(null);
  return (
    <div className="vl-conference-directory">
      <div className="vl-conference-directory__list">
        <p className="flex flex-wrap justify-between gap-x-4 text-xs text-muted">
          <span>{user?.username || user?.email}</span>
          <span>{t('conference.manage.conferenceTotal', { n: total })}</span>
        </p>
        <SearchField
          label={t('conference.manage.searchMine')}
          value={search}
          onChange={({ target }) => setSearch(target.value)}
        />
        <List label={t('userMenu.conferences')}>
          {found.map((conference) => (
            <ListRow
              key={conference.conference_id}
              leading={
                <ConferenceCover
                  url={conference.cover_image_url}
                  className="vl-conference-thumbnail"
                />
              }
              title={conference.name}
              description={t(statusText(conference))}
              selected={conference === selected}
              // A plain click only selects the conference. The link is for opening it in another tab.
              to={appRoutes.conferenceManage(conference.slug)}
              onOpen={() => {
                // This only schedules a render, so the scrolling below starts while the preview
                // still shows the previous conference. That works because the wrapper it scrolls
                // to remains the same element.
                select(conference.conference_id);
                // On a phone, the details are below the list, so scroll to them.
                scrollSmoothlyTo(details.current, 'nearest');
              }}
            />
          ))}
        </List>
      </div>
      <div ref={details} className="vl-conference-directory__preview">
        {selected ? (
          <OwnConference conference={selected} />
        ) : (
          <NoConference isSearching={isSearching} />
        )}
      </div>
    </div>
  );
}

/** Lists the conferences that the user organizes. */
export default function OrganizerConferencesPage() {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  // With `framed` set, the header leaves out the link home. The other two actions are shown either
  // way.
  const { framed } = useFrameContext();
  // Called above LoadedView, so the search text and the selection belong to the page. They would
  // survive even if the directory below were unmounted and mounted again.
  const directory = useOrganizerConferences();
  const { loaded } = directory;
  // The link to the guide carries a route as `returnTo` in the router's state, which travels with
  // the history entry and doesn't show in the address.
  return (
    <ConferenceShell scrollsAsWhole>
      <PageFrame width="wide">
        <PageHeader
          title={t('userMenu.conferences')}
          description={t('conference.manage.workspaceHint')}
          actions={
            <>
              {!framed && (
                <ConferenceAction to={appRoutes.home} aria-label="Vorlane">
                  <ArrowLeftIcon size={14} />
                  <BrandLockup />
                </ConferenceAction>
              )}
              <ConferenceAction {...linkTo(appRoutes.conferences)}>
                <EyeIcon size={14} />
                {t('conference.manage.publicMeetings')}
              </ConferenceAction>
              <ConferenceAction
                to={appRoutes.meetingGuide}
                state={{ returnTo: appRoutes.conferenceOrganizer }}
              >
                <GraduationCapIcon size={14} />
                {t('conference.guide.title')}
              </ConferenceAction>
            </>
          }
        />
        <LoadedView
          loaded={loaded}
          message={errorMessage(loaded.error)}
          placeholder={<ConferenceSkeleton />}
        >
          {(conferences) => <OwnDirectory directory={directory} total={conferences.length} />}
        </LoadedView>
      </PageFrame>
    </ConferenceShell>
  );
}

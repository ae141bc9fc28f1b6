/*
 * Shows the conferences as a searchable list beside a preview of the selected one. The page calls
 * the directory hook once and passes its result down whole, so that the list, the search field and
 * the preview work on the same state. Choosing a row updates the selection in the hook, which
 * renders the preview anew, and then scrolls to it. A directory without conferences and a search
 * without matches are separate cases with their own messages.
 */
import './directory.css';
import { useRef } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { CalendarDaysIcon, SearchXIcon, SettingsIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { AddressSearchField } from '../AddressSearchField.tsx';
import { ConferenceAction } from '../frame/ConferenceAction.tsx';
import { ConferenceCover } from '../frame/ConferenceCover.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { ConferenceSkeleton } from '../frame/ConferenceSkeleton.tsx';
import { scrollSmoothlyTo } from '../scrollSmoothlyTo.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import { ConferencePreview } from './ConferencePreview.tsx';
import { useConferenceDirectory } from './useConferenceDirectory.ts';

/**
 * Taken from the hook, so the components below follow its result without a second definition.
 */
type Directory = ReturnType<typeof useConferenceDirectory>;

/**
 * Passes the row both the address of the conference and a handler that selects it in the
 * directory. A conference without a location shows only its session count, with no separator in
 * front.
 */
function ConferenceRow({
  conference,
  selected,
  onSelect,
}: {
  conference: ConferenceRecord;
  selected: boolean;
  onSelect: () => void;
}) {
  const { t } = useTranslation();
  const { slug, name, location, session_count, cover_image_url } = conference;
  const count = t('conference.sessionCount', { n: session_count });
  return (
    <ListRow
      leading={<ConferenceCover url={cover_image_url} className="vl-conference-thumbnail" />}
      title={name}
      description={[location, count].filter(Boolean).join(' · ')}
      selected={selected}
      to={appRoutes.conference(slug)}
      onOpen={onSelect}
    />
  );
}

/**
 * Appears twice when a search has no match: compact under the search field, and in full size in
 * place of the preview.
 */
function NothingFound({ compact = false }: { compact?: boolean }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      compact={compact}
      icon={SearchXIcon}
      title={t('conference.noMatchingConferences')}
    />
  );
}

function ConferenceList({
  directory,
  onSelect,
}: {
  directory: Directory;
  onSelect: (conference: ConferenceRecord) => void;
}) {
  const { t } = useTranslation();
  // `found` holds the rows to show, while `list` holds what has been loaded and its token for
  // more.
  const { list, search, setSearch, found, selected } = directory;
  // A row is marked by comparing objects, not ids, so `selected` must be the same object as the
  // one in `found`; a copy would leave all rows unmarked. The button for more depends on the token
  // of the loaded list, so it remains available even if the search finds nothing so far.
  return (
    <div className="vl-conference-directory__list">
      <AddressSearchField
        label={t('conference.searchConferences')}
        value={search}
        onChange={setSearch}
      />
      {found.length > 0 ? (
        <List label={t('conference.listTitle')}>
          {found.map((conference) => (
            <ConferenceRow
              key={conference.conference_id}
              conference={conference}
              selected={conference === selected}
              onSelect={() => onSelect(conference)}
            />
          ))}
        </List>
      ) : (
        <NothingFound compact />
      )}
      {list.value?.next_page_token && (
        <MoreButton list={list} label={t('conference.loadMoreConferences')} />
      )}
    </div>
  );
}

function ConferenceDirectory({ directory }: { directory: Directory }) {
  const { selected, select } = directory;
  // Points to the wrapper rather than the preview itself. The wrapper stays mounted when another
  // conference is selected, so it can be scrolled to at once, before React has rendered the new
  // selection.
  const preview = useRef<HTMLDivElement>(null);

  function show(conference: ConferenceRecord) {
    select(conference);
    // On phones, the preview is below the list.
    scrollSmoothlyTo(preview.current, 'nearest');
  }
  // The slug as key mounts a fresh preview for each conference. Without it, a story expanded for
  // one conference would still be expanded for the next.
  return (
    <div className="vl-conference-directory">
      <ConferenceList directory={directory} onSelect={show} />
      <div ref={preview} className="vl-conference-directory__preview">
        {selected ? (
          <ConferencePreview key={selected.slug} conference={selected} />
        ) : (
          <NothingFound />
        )}
      </div>
    </div>
  );
}

/** Lists all public conferences, with a preview of the chosen conference. */
export default function ConferencesPage() {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  // Only signed-in users get the link to the organizer's pages; for others, `actions` is false and
  // React renders nothing for it.
  const signedIn = useAuthStore(({ authed }) => authed);
  const directory = useConferenceDirectory();
  // The loaded list decides between the directory and the empty state, not the search result. If
  // 20 conferences are loaded and the search matches none, the directory stays with its search
  // field, so the user can change the text.
  const { list } = directory;
  return (
    <ConferenceShell scrollsAsWhole>
      <PageFrame width="wide">
        <PageHeader
          title={t('conference.listTitle')}
          actions={
            signedIn && (
              <ConferenceAction {...linkTo(appRoutes.conferenceOrganizer)}>
                <SettingsIcon size={14} />
                {t('userMenu.conferences')}
              </ConferenceAction>
            )
          }
        />
        <LoadedView
          loaded={list}
          message={errorMessage(list.error)}
          placeholder={<ConferenceSkeleton />}
        >
          {({ items }) =>
            items.length > 0 ? (
              <ConferenceDirectory directory={directory} />
            ) : (
              <EmptyState
                icon={CalendarDaysIcon}
                title={t('conference.empty')}
                hint={t('conference.emptyHint')}
              />
            )
          }
        </LoadedView>
      </PageFrame>
    </ConferenceShell>
  );
}

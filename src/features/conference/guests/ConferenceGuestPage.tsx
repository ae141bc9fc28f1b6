/*
 * Shows one guest of a conference, found by the name in the address. Guests have no request of
 * their own here: the page loads the conference and reads its participants out of the description.
 * The loaded value has three states that the rendering tells apart: undefined while nothing has
 * loaded, null if the conference doesn't exist, and otherwise an object whose guest may still be
 * missing.
 */
import { Link, useParams } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { ConferenceNotFound } from '../frame/ConferenceNotFound.tsx';
import { ConferenceParticipantAvatar } from '../frame/ConferenceParticipant.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { useConferenceLink } from '../useConferenceLink.ts';
import { GuestDetails } from './GuestDetails.tsx';
import { GuestSessions } from './GuestSessions.tsx';
import { readConferenceParticipants } from './participants.ts';

/** Returns null if the conference doesn't exist. Throws all other errors. */
function nullIfNotFound(failure: unknown): null {
  // Turning this failure into a value lets the page show its own message instead of the general
  // error view with a retry button.
  if (isNotFoundError(failure)) return null;
  throw failure;
}

/** Shows the details of a conference's guest. */
export default function ConferenceGuestPage() {
  const { t } = useTranslation();
  const { slug = '', guestName = '' } = useParams();
  const linkTo = useConferenceLink();
  // The key contains both address parts, because the result depends on the conference and on the
  // guest.
  const { value, error, reload, refresh } = useLoaded(`${slug}/${guestName}`, async () => {
    const found = await conferenceApi.getConference(slug).catch(nullIfNotFound);
    if (!found) return null;
    const { conference, venues } = found;
    const { participants } = readConferenceParticipants(conference.description);
    // The name must match exactly, including case. If two guests share a name, the first one is
    // shown.
    return { conference, venues, guest: participants.find(({ name }) => name === guestName) };
  });
  useRevalidation(refresh, { eachMinute: true });
  // The fallback covers an empty name as well as the time before loading ends.
  const conferenceName = value?.conference.name || t('conference.listTitle');
  const guest = value?.guest;
  usePageTitle(guest?.name);

  function content() {
    // The order matters. Null must be tested before the check for a falsy value below, or a
    // conference that doesn't exist would show the loading placeholder forever.
    if (value === null) return <ConferenceNotFound />;
    if (error !== undefined)
      return <LoadFailedView message={errorMessage(error)} cause={error} onRetry={reload} />;
    if (!value) return <Skeleton className="h-48" />;
    return (
      <>
        {guest ? (
          <>
            <GuestDetails guest={guest} />
            <GuestSessions slug={slug} venues={value.venues} guest={guest.name} />
          </>
        ) : (
          <p>{t('conference.guestNotFound')}</p>
        )}
        <Link
          {...linkTo(appRoutes.conference(slug))}
          className="vl-reach inline-flex max-w-full items-center gap-1.5 self-start rounded-sm text-sm wrap-anywhere text-muted transition-colors hover:text-ink"
        >
          <ArrowLeftIcon size={14} className="shrink-0" />
          {conferenceName}
        </Link>
      </>
    );
  }

  // The header follows the same states: a placeholder while loading, then the guest's name, or the
  // conference's name if the guest is unknown. For a missing conference or a failed first load it
  // is left out, and the body alone explains what happened.
  return (
    <ConferenceShell scrollsAsWhole kicker={value?.conference.name}>
      <PageFrame width="read">
        {value === undefined && error === undefined && (
          <PageHeader titleSlot={<Skeleton className="h-14 w-64" />} />
        )}
        {value && (
          <PageHeader
            title={guest?.name ?? conferenceName}
            leading={guest && <ConferenceParticipantAvatar participant={guest} size={56} />}
            description={[guest?.role, guest?.organization, guest?.title]
              .filter(Boolean)
              .join(' · ')}
          />
        )}
        {content()}
      </PageFrame>
    </ConferenceShell>
  );
}

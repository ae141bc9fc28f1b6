/*
 * Loads the sessions of a conference, keeps those in which the guest speaks, and shows them with
 * the names of their rooms. Loading runs through useLoaded, whose refresh is handed to
 * useRevalidation and whose reload serves the retry button.
 */
import { useTranslation } from '#i18n/texts.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import { collectPages } from '#transport/calls/pages.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { SessionLinks } from '../frame/SessionLinks.tsx';
import { withRoomNames } from '../roomName.ts';

interface GuestSessionsProps {
  slug: string;
  venues: ConferenceVenueRecord[];
  /** Name of the guest. */
  guest: string;
}

const mostPages = 10;

/** Lists the sessions in which a guest speaks. */
export function GuestSessions({ slug, venues, guest }: GuestSessionsProps) {
  const { t } = useTranslation();
  // The key joins the two values that the loader depends on, so another guest or conference has
  // another key.
  const { value, error, reload, refresh } = useLoaded(`${slug}/${guest}`, async () => {
    const { items } = await collectPages(
      (page_token) => conferenceApi.listConferenceSessions(slug, { limit: 100, page_token }),
      mostPages,
    );
    // The name must match exactly, including case and spaces. A session with several speakers
    // still appears once.
    return items.filter(({ speakers }) => speakers.some(({ name }) => name === guest));
  });
  useRevalidation(refresh, { eachMinute: true });
  // Without an error, both a missing value and an empty list render nothing, so no heading stands
  // above an empty section. If an error comes while a value is held, the list stays visible.
  if (error === undefined && !value?.length) return null;
  return (
    <PageSection title={t('conference.scheduleTitle')}>
      {value ? (
        <SessionLinks slug={slug} sessions={withRoomNames(value, venues)} />
      ) : (
        <LoadFailedView variant="inline" cause={error} onRetry={reload} />
      )}
    </PageSection>
  );
}

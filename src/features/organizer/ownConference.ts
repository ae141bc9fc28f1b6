import { useOwnConferences } from '#features/conference/ownConferences.ts';
import { t } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';

/** Thrown if the user doesn't organize the conference. The conference may still exist. */
export class NotOrganizerError extends Error {
  override name = 'NotOrganizerError';
}

/** Returns the conference with this slug if the user organizes it. */
export async function findOwnConference(slug: string): Promise<ConferenceRecord> {
  const { load } = useOwnConferences.getState();
  const find = () => useOwnConferences.getState().items?.find((each) => each.slug === slug);
  await load();
  // The user may have become an organizer after the list was loaded.
  if (!find()) await load({ force: true });
  const found = find();
  if (found) return found;
  throw (
    useOwnConferences.getState().error ?? new NotOrganizerError(t('conference.manage.notOrganizer'))
  );
}

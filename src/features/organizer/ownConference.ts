import { useOwnConferences } from '#features/conference/ownConferences.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { t } from '#i18n/texts.ts';

/** The user does not organize the conference, though it may exist. */
export class NotOrganizerError extends Error {
  override name = 'NotOrganizerError';
}

/** The conference of that name among those that the user organizes. */
export async function findOwnConference(slug: string): Promise<ConferenceRecord> {
  const { load } = useOwnConferences.getState();
  const find = () => useOwnConferences.getState().items?.find((each) => each.slug === slug);
  await load();
  // They may organize it since a moment ago.
  if (!find()) await load({ force: true });
  const found = find();
  if (found) return found;
  throw (
    useOwnConferences.getState().error ?? new NotOrganizerError(t('conference.manage.notOrganizer'))
  );
}

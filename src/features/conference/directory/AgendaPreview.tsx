/*
 * Loads a conference by its slug and shows its first few sessions next to a link to the full
 * schedule. The loaded view handles waiting and failure, and its child function runs with the
 * sessions, which may be an empty list.
 */
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CalendarDaysIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { SessionLinks } from '../frame/SessionLinks.tsx';
import { withRoomNames } from '../roomName.ts';
import { useConferenceLink } from '../useConferenceLink.ts';

/**
 * An upper limit: a conference with two sessions shows both, and one with ten shows the first
 * three of the response.
 */
const shownSessions = 3;

/** Shows the first sessions of a conference, with a link to the whole programme. */
export function AgendaPreview({ slug }: { slug: string }) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  // The slug identifies what is loaded. Venues come in the same response as the sessions and are
  // needed for the room names, so no second request is made. Cutting the list first means that
  // names are added only to sessions that are shown.
  const first = useLoaded(slug, async () => {
    const { sessions, venues } = await conferenceApi.getConference(slug);
    return withRoomNames(sessions.slice(0, shownSessions), venues);
  });
  return (
    <PageSection
      title={t('conference.scheduleTitle')}
      action={
        <Link
          {...linkTo(appRoutes.conferenceSchedule(slug))}
          className="vl-reach rounded-sm text-sm text-accent underline-offset-4 hover:underline"
        >
          {t('common.viewAll')}
        </Link>
      }
    >
      <LoadedView
        loaded={first}
        variant="inline"
        message={errorMessage(first.error)}
        placeholder={<output className="text-sm text-muted">{t('common.loading')}</output>}
      >
        {(sessions) =>
          sessions.length > 0 ? (
            <SessionLinks slug={slug} sessions={sessions} />
          ) : (
            <EmptyState compact icon={CalendarDaysIcon} title={t('conference.noSessions')} />
          )
        }
      </LoadedView>
    </PageSection>
  );
}

import { Link } from 'react-router';
import { conferenceApi } from '#models/conferences/api.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { appRoutes } from '#routing/paths.ts';
import { formatShortDate, formatTimeOfDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CalendarDaysIcon, ChevronRightIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { inTheirHalls } from '../hallName.ts';
import { speakerNames } from '../speakerNames.ts';
import { useConferenceLink } from '../useConferenceLink.ts';

function SessionEntry({ slug, session }: { slug: string; session: ConferenceSessionRecord }) {
  const linkTo = useConferenceLink();
  const { session_id, title, starts_at, room } = session;
  const place = [speakerNames(session), room].filter(Boolean).join(' · ');
  return (
    <li>
      <Link {...linkTo(appRoutes.conferenceSession(slug, session_id))}>
        <time dateTime={starts_at}>
          <span>{formatShortDate(starts_at)}</span>
          <b>{formatTimeOfDay(starts_at)}</b>
        </time>
        <span className="min-w-0 flex-1">
          <b>{title}</b>
          {place && <small>{place}</small>}
        </span>
        <ChevronRightIcon size={16} />
      </Link>
    </li>
  );
}

const shownSessions = 3;

/** The first sessions of a conference. */
export function AgendaPreview({ slug }: { slug: string }) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  const first = useLoaded(slug, async () => {
    const { sessions, venues } = await conferenceApi.getConference(slug);
    return inTheirHalls(sessions.slice(0, shownSessions), venues);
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
            <ol className="vl-conference-agenda-preview">
              {sessions.map((session) => (
                <SessionEntry key={session.session_id} slug={slug} session={session} />
              ))}
            </ol>
          ) : (
            <EmptyState compact icon={CalendarDaysIcon} title={t('conference.noSessions')} />
          )
        }
      </LoadedView>
    </PageSection>
  );
}

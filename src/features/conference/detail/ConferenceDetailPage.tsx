/*
 * Shows the page of one conference, or sends a numeric address on to a moment. The default
 * component reads the slug and hands it to the detail view, which loads the programme and picks
 * one of four pages: not found, failed, skeleton or content. The same short excerpt goes to the
 * head of the page and to the document view, so that the description isn't shown twice. The agenda
 * gets the whole detail object, because it shares the filters kept in the address.
 */
import './detail.css';
import type { ReactNode } from 'react';
import { Navigate, useParams } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { usePageTitle } from '#ui/page/usePageTitle.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { conferenceDescriptionExcerpt } from '../descriptionExcerpt.ts';
import { ConferenceIdentity } from '../frame/ConferenceIdentity.tsx';
import { ConferenceNotFound } from '../frame/ConferenceNotFound.tsx';
import { ConferenceOrganizerAction } from '../frame/ConferenceOrganizerAction.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { ConferenceSkeleton } from '../frame/ConferenceSkeleton.tsx';
import { ConferenceShareMenu } from '../sharing/ConferenceShareMenu.tsx';
import { ConferenceAgenda } from './ConferenceAgenda.tsx';
import { useConferenceDetail } from './useConferenceDetail.ts';

/**
 * The import runs inside a function, so the document view and its Markdown rendering can load
 * apart from the page. The function unwraps the named export, because a dynamic import yields the
 * whole module.
 */
const ConferenceDocumentView = lazyPart(
  'conference-document',
  async () => (await import('./ConferenceDocumentView.tsx')).ConferenceDocumentView,
);

/**
 * Gives all four states the same shell and width. The states without a loaded conference leave the
 * kicker out.
 */
function Page({ kicker, children }: { kicker?: string; children: ReactNode }) {
  return (
    <ConferenceShell scrollsAsWhole kicker={kicker}>
      <PageFrame width="wide">{children}</PageFrame>
    </ConferenceShell>
  );
}

function ConferenceDetailView({ slug }: { slug: string }) {
  const { t } = useTranslation();
  const detail = useConferenceDetail(slug);
  const { value, isGone, error, loading, reload } = detail.programme;
  // Hooks must run in the same order in each render, so this one stands above the early returns
  // and gets undefined until the conference is loaded.
  usePageTitle(value?.conference.name);

  // The order of these checks matters. A conference that is gone hides even content that was
  // loaded before, whereas a not-found error counts only while there is no content.
  if (isGone || (!value && isNotFoundError(error)))
    return (
      <Page>
        <ConferenceNotFound />
      </Page>
    );
  // A failed refresh keeps the loaded content on the page, because this case needs a missing
  // value. During a retry, `loading` is true and the skeleton below appears instead of the old
  // error.
  if (!value && error !== undefined && !loading)
    return (
      <Page>
        <LoadFailedView message={errorMessage(error)} cause={error} onRetry={reload} />
      </Page>
    );
  if (!value)
    return (
      <Page>
        <PageHeader
          className="vl-conference-head"
          titleSlot={<Skeleton className="h-8 w-64" />}
          actions={<Skeleton className="h-8 w-28" />}
        />
        <ConferenceSkeleton />
      </Page>
    );
  const { conference, venues } = value;
  // The document view must get exactly this text, since it removes it from the body. A limit other
  // than 180 in one of the two places would repeat or lose a piece of the description.
  const excerpt = conferenceDescriptionExcerpt(conference.description, 180);
  return (
    <Page kicker={conference.name}>
      <PageHeader
        className="vl-conference-head"
        title={conference.name}
        actions={
          <>
            <ConferenceOrganizerAction
              conferenceId={conference.conference_id}
              slug={slug}
              emphasis="secondary"
            />
            <ConferenceShareMenu conference={conference} />
          </>
        }
      />
      <div className="vl-conference-about">
        <ConferenceIdentity conference={conference} description={excerpt} />
      </div>
      <PageSection
        title={t('conference.manage.venueSchedule')}
        meta={venues.length > 1 && t('conference.parallelLive')}
      >
        <ConferenceAgenda conference={conference} venues={venues} detail={detail} />
      </PageSection>
      {conference.description && (
        <PageSection className="empty:hidden">
          <ConferenceDocumentView markdown={conference.description} excerpt={excerpt} />
        </PageSection>
      )}
    </Page>
  );
}

export default function ConferenceDetailPage() {
  // The pattern needs at least one digit and nothing else: `2026` is redirected, while
  // `2026-looms` and an empty slug reach the detail view. Replacing the history entry keeps the
  // Back button from returning to an address that redirects again.
  const { slug = '' } = useParams();
  // If the address contains a number instead of a conference's slug, the number is the id of a moment.
  if (/^\d+$/.test(slug)) return <Navigate to={appRoutes.moment(slug)} replace />;
  return <ConferenceDetailView slug={slug} />;
}

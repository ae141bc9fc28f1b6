import { memo } from 'react';
import type { ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { formatDateTime, formatTimeOfDay } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import {
  ArrowUpRightIcon,
  ClockIcon,
  FileCheckIcon,
  MapPinIcon,
  RadioIcon,
} from '#ui/icons/icons.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { ConferenceOrganizerCredit } from '../frame/ConferenceOrganizerCredit.tsx';
import { hallName } from '../hallName.ts';

/** Tells whoever only came to listen what they could do here for themselves. */
function ConferencePersonalPromo() {
  const { t } = useTranslation();
  return (
    <a
      href={publicPageUrl(appRoutes.info)}
      target="_blank"
      rel="noopener noreferrer"
      className="flex min-w-0 flex-wrap items-center gap-2 rounded-md border border-line px-3 py-2 text-xs text-muted transition-colors hover:bg-surface hover:text-ink [&>svg]:shrink-0"
    >
      <SkinSlot name="brand.mark" size={16} fallback={<BrandMark size={16} />} />
      <span className="min-w-0 flex-1 basis-[8rem]">
        <b className="block font-medium text-ink">{t('conference.personalPromo.title')}</b>
        {t('conference.personalPromo.description')}
      </span>
      <span className="flex shrink-0 items-center gap-0.5 font-medium whitespace-nowrap text-accent">
        {t('conference.personalPromo.action')}
        <ArrowUpRightIcon size={13} />
      </span>
    </a>
  );
}

interface SessionHeadingProps {
  session: ConferenceSessionRecord;
  /** Of the conference, as far as they are known. */
  venues: ConferenceVenueRecord[];
  organizerName?: string;
  streaming: boolean;
  minutesReady: boolean;
}

/** What a session is about, when and where. */
export const SessionHeading = memo(function SessionHeading({
  session,
  venues,
  organizerName = '',
  streaming,
  minutesReady,
}: SessionHeadingProps) {
  const { t } = useTranslation();
  const { title, description, starts_at, ends_at, track } = session;
  const place = [track, hallName(session, venues)].filter(Boolean).join(' · ');
  const end = ends_at && ` – ${formatTimeOfDay(ends_at)}`;
  return (
    <div className="-mb-3 grid gap-1.5">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-1 text-xs font-medium">
        {streaming && (
          <span className="flex items-center gap-1.5 text-danger">
            <RadioIcon size={14} />
            {t('conference.liveBadge')}
          </span>
        )}
        {!streaming && minutesReady && (
          <span className="flex items-center gap-1.5 text-success">
            <FileCheckIcon size={14} />
            {t('conference.minutesReady')}
          </span>
        )}
        <ConferenceOrganizerCredit name={organizerName} />
      </div>
      <PageHeader
        className="*:first:basis-96"
        title={title}
        description={
          <>
            {description}
            <span className="mt-1.5 flex flex-wrap items-center gap-x-4 gap-y-1 text-sm wrap-anywhere text-muted">
              <time dateTime={starts_at} className="flex items-center gap-1.5">
                <ClockIcon size={14} />
                {formatDateTime(starts_at)}
                {end}
              </time>
              {place && (
                <span className="flex items-center gap-1.5">
                  <MapPinIcon size={14} className="shrink-0" />
                  {place}
                </span>
              )}
            </span>
          </>
        }
        actions={<ConferencePersonalPromo />}
      />
    </div>
  );
});

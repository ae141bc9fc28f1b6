/*
 * Lays out the cover picture beside an optional description and a list of facts. The facts pass
 * through one small component that drops those without content, so a conference with few details
 * gets a shorter list instead of bare icons.
 */
import './frame.css';
import type { ReactNode } from 'react';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import {
  Building2Icon,
  CalendarDaysIcon,
  ExternalLinkIcon,
  type IconComponent,
  MapPinIcon,
  RadioIcon,
} from '#ui/icons/icons.ts';
import { conferenceDateRange } from '../dateRange.ts';
import { ConferenceCover } from './ConferenceCover.tsx';

interface ConferenceIdentityProps {
  conference: ConferenceRecord;
  description?: string;
}

function Fact({ icon: Icon, children }: { icon: IconComponent; children?: ReactNode }) {
  // This also drops an empty string and the number 0. The session count is passed as translated
  // text, not as a bare number, so a count of 0 doesn't vanish here.
  if (!children) return null;
  return (
    <li>
      <Icon size={13} />
      <span>{children}</span>
    </li>
  );
}

/** Shows the picture, dates, place and organizer of a conference. */
export function ConferenceIdentity({ conference, description }: ConferenceIdentityProps) {
  const { t } = useTranslation();
  // The website address gets a link only if isHttpUrl accepts it; otherwise the whole entry is
  // left out.
  const { cover_image_url, location, organizer_display_name, session_count, website_url } =
    conference;
  return (
    <div className="vl-conference-identity">
      <ConferenceCover url={cover_image_url} className="vl-conference-cover" />
      <div className="vl-conference-identity__text">
        {description && <p>{description}</p>}
        <ul className="vl-conference-facts">
          <Fact icon={CalendarDaysIcon}>{conferenceDateRange(conference)}</Fact>
          <Fact icon={MapPinIcon}>{location}</Fact>
          <Fact icon={Building2Icon}>{organizer_display_name}</Fact>
          <Fact icon={RadioIcon}>{t('conference.sessionCount', { n: session_count })}</Fact>
          {website_url && isHttpUrl(website_url) && (
            <Fact icon={ExternalLinkIcon}>
              <a href={website_url} target="_blank" rel="noreferrer">
                {t('conference.officialSite')}
              </a>
            </Fact>
          )}
        </ul>
      </div>
    </div>
  );
}

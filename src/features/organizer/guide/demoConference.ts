/*
 * Builds the sample conference that the guide edits, and provides the functions that derive
 * changed versions of it. The records refer to each other by fixed ids: both sessions belong to
 * the one conference and to its first venue. The functions return new objects and leave their
 * arguments untouched, so the results can go straight into React state.
 */
import { t } from '#i18n/texts.ts';
import type { ConferenceRecord, ConferenceVenueRecord } from '#models/conferences/conference.ts';
import type { ConferenceVenueForm } from '#models/conferences/forms.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import type { GuideTarget } from '../guideMark.ts';

const conference_id = 9001;
const firstVenueId = 9101;

/** Returns the given time on the day of the sample conference, which is always in the future. */
function onTheDay(time: string): string {
  // Takes this year's date if it is still ahead and next year's otherwise: a call in May stays in
  // the same year, one in December moves to the next. The year is read in UTC to match the "Z" in
  // the text.
  const now = new Date();
  const at = (year: number) => `${year}-09-18T${time}:00Z`;
  const year = now.getUTCFullYear();
  return now.getTime() < Date.parse(at(year)) ? at(year) : at(year + 1);
}

/**
 * The keys match those that the organizer's workspace expects, so the guide can spread a demo
 * straight into its `manage` prop.
 */
export interface DemoConference {
  conference: ConferenceRecord;
  venues: ConferenceVenueRecord[];
  sessions: ConferenceSessionRecord[];
}

/** Returns the sample conference of the guide. It exists only on the guide's page. */
export function demoConference(): DemoConference {
  const location = t('conference.guide.demoLocation');
  const room = t('conference.guide.demoVenueName');
  // Holds what both sessions have in common. `as const` keeps 'scheduled' as a literal type, which
  // a plain string would lose.
  const session = {
    conference_id,
    description: '',
    room,
    venue_id: firstVenueId,
    status: 'scheduled',
    live: false,
    has_minutes: false,
    broadcast_count: 0,
  } as const;
  // The conference starts as a draft and its first session unpublished, so that both publishing
  // steps have something to change. The times are in UTC: 06:00 is 14:00 in the conference's time
  // zone.
  return {
    conference: {
      conference_id,
      slug: 'vorlane-spring-demo',
      name: t('conference.guide.demoConferenceName'),
      description: t('conference.guide.demoConferenceDescription'),
      location,
      time_zone: 'Asia/Shanghai',
      starts_on: onTheDay('06:00'),
      ends_on: onTheDay('10:00'),
      organizer_display_name: t('conference.guide.demoLabel'),
      status: 'draft',
      session_count: 2,
      etag: 'demo-conference',
    },
    venues: [
      {
        venue_id: firstVenueId,
        conference_id,
        slug: 'main-stage',
        name: room,
        description: '',
        location,
        sort_order: 0,
        published: true,
        session_count: 2,
        etag: 'demo-venue',
      },
    ],
    sessions: [
      {
        ...session,
        session_id: 9201,
        title: t('conference.guide.demoSessionPrimary'),
        speakers: [{ name: t('conference.guide.demoSpeaker') }],
        starts_at: onTheDay('06:00'),
        ends_at: onTheDay('06:40'),
        published: false,
        etag: 'demo-session-1',
      },
      {
        ...session,
        session_id: 9202,
        title: t('conference.guide.demoSessionSecondary'),
        speakers: [],
        starts_at: onTheDay('07:00'),
        ends_at: onTheDay('07:45'),
        published: true,
        etag: 'demo-session-2',
      },
    ],
  };
}

/** Applies the change that a step explains, in case the user has pressed "Next" without trying it. */
export function afterStep(demo: DemoConference, target: GuideTarget): DemoConference {
  const { conference, sessions } = demo;
  // `with` copies the array and replaces the first session, the one that starts unpublished.
  if (target === 'session-publish')
    return { ...demo, sessions: sessions.with(0, { ...sessions[0]!, published: true }) };
  if (target === 'conference-publish')
    return { ...demo, conference: { ...conference, status: 'published' } };
  // Other steps get the same object back, so setting it as state changes nothing.
  return demo;
}

/**
 * Turns a submitted form into a venue record. `others` are the venues that exist now, without the
 * new one.
 */
export function demoVenue(
  {
    slug,
    name,
    description,
    location,
    cover_image_url,
    sort_order,
    published,
  }: ConferenceVenueForm,
  others: readonly ConferenceVenueRecord[],
): ConferenceVenueRecord {
  // With one venue present, the new one gets sort_order 1 unless the form has its own, and the
  // etag "demo-venue-2". A sort_order of 0 from the form is kept, because `??` replaces only null
  // and undefined.
  const count = others.length;
  // Ids 9101 and 9103 lead to 9104. With no venues left, the maximum is 9100 and the new venue
  // gets 9101 again.
  return {
    // An earlier venue may have been deleted, so the number of venues can't be used as an id.
    venue_id: Math.max(firstVenueId - 1, ...others.map(({ venue_id }) => venue_id)) + 1,
    conference_id,
    slug,
    name,
    description,
    location,
    cover_image_url,
    sort_order: sort_order ?? count,
    published: published ?? false,
    session_count: 0,
    etag: `demo-venue-${count + 1}`,
  };
}

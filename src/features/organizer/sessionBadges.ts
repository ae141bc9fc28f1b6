import { type SessionState, sessionState } from '#features/conference/sessionState.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

export const badgeLabels = {
  published: 'conference.manage.published',
  draft: 'conference.manage.unpublished',
  live: 'conference.liveBadge',
  processing: 'conference.badge.processing',
  minutes: 'conference.minutesReady',
  ended: 'conference.venueEnded',
} as const satisfies Record<string, TextKey>;

export type SessionBadge = keyof typeof badgeLabels;

const badgeOf: Partial<Record<SessionState, SessionBadge>> = {
  live: 'live',
  processing: 'processing',
  done: 'ended',
};

/** Whether the session is being broadcast. Its broadcast must end before the session can be deleted. */
export const isOnAir = ({ live, broadcast_count }: ConferenceSessionRecord): boolean =>
  live && broadcast_count > 0;

/** Returns the labels that show an organizer whether a session is published, and what state it is in. */
export function sessionBadges(
  session: ConferenceSessionRecord,
  isProcessing = false,
): SessionBadge[] {
  const processing = new Set(isProcessing ? [session.session_id] : []);
  // The number of broadcasts includes rehearsals here, so it doesn't show that the session is over.
  const state = badgeOf[sessionState({ ...session, broadcast_count: 0 }, processing)];
  const progress = state === 'ended' && session.has_minutes ? 'minutes' : state;
  return [session.published ? 'published' : 'draft', ...(progress ? [progress] : [])];
}

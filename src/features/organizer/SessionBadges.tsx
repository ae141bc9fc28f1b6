/*
 * Renders the badges that `sessionBadges` picks for a session, in the order it returns them, so a
 * change to which badges appear belongs there and not here.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { badgeLabels, type SessionBadge, sessionBadges } from './sessionBadges.ts';

interface SessionBadgesProps {
  session: ConferenceSessionRecord;
  processing?: boolean;
}

/**
 * A badge without an entry here is passed on with an undefined tone.
 */
const tones: Partial<Record<SessionBadge, 'accent' | 'danger'>> = {
  live: 'danger',
  processing: 'accent',
  minutes: 'accent',
};

export function SessionBadges({ session, processing }: SessionBadgesProps) {
  const { t } = useTranslation();
  return sessionBadges(session, processing).map((badge) => (
    <Badge key={badge} tone={tones[badge]}>
      {t(badgeLabels[badge])}
    </Badge>
  ));
}

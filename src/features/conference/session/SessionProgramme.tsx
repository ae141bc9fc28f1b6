import { ConferenceScheduleNav } from '../tools/ConferenceScheduleNav.tsx';
import type { LoadedSession } from './useConferenceSession.ts';

/** What else happens at the conference. */
export const SessionProgramme = ({ session }: { session: LoadedSession }) => (
  <div
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- it scrolls by keyboard
    tabIndex={0}
    className="h-full overflow-y-auto overscroll-contain vl-card p-3 -outline-offset-2"
  >
    <ConferenceScheduleNav
      slug={session.slug}
      sessionId={session.sessionId}
      schedule={session.schedule}
    />
  </div>
);

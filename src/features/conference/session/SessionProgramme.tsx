/*
 * Wraps the programme in its own scroll area and moves it to the entry of the current session as
 * soon as the programme contains that session.
 */
import { useLayoutEffect, useRef } from 'react';
import { ConferenceScheduleNav } from '../tools/ConferenceScheduleNav.tsx';
import type { LoadedSession } from './useConferenceSession.ts';

/** Shows the programme of the conference, scrolled to the current session. */
export function SessionProgramme({ session }: { session: LoadedSession }) {
  const { slug, sessionId, schedule } = session;
  const programme = useRef<HTMLDivElement>(null);
  const isListed = schedule.sessions.some(({ session_id }) => session_id === sessionId);
  // Runs before the browser paints, so the list doesn't visibly jump. It depends on `isListed`
  // alone, so reloads of the programme don't undo the user's own scrolling.
  useLayoutEffect(() => {
    const list = programme.current!;
    const current = list.querySelector('[aria-current=page]');
    if (!isListed || !current) return;
    // If the entry is 900 px below the top of a 300 px list, `scrollTop` grows by 800 and the
    // entry ends up 100 px below the top.
    const distance = current.getBoundingClientRect().top - list.getBoundingClientRect().top;
    // Leave a third of the height for earlier sessions.
    list.scrollTop += distance - list.clientHeight / 3;
  }, [isListed]);
  return (
    <div
      ref={programme}
      tabIndex={0}
      className="h-full overflow-y-auto overscroll-contain vl-card p-3 -outline-offset-2"
    >
      <ConferenceScheduleNav slug={slug} sessionId={sessionId} schedule={schedule} />
    </div>
  );
}

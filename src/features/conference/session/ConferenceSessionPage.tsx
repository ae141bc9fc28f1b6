/*
 * Reads the session and the broadcast from the address, and shows either the not-found page or the
 * session view. The data is loaded one component further down, so that loading starts only with a
 * valid `sessionId`.
 */
import { useParams, useSearchParams } from 'react-router';
import { ConferenceNotFound } from '../frame/ConferenceNotFound.tsx';
import { ConferenceShell } from '../frame/ConferenceShell.tsx';
import { parsePositiveIntegerParam } from '../positiveInteger.ts';
import { ConferenceSessionView } from './ConferenceSessionView.tsx';
import { useConferenceSession } from './useConferenceSession.ts';
import type { SessionAddress } from './useSessionDetail.ts';

/**
 * The hook is called in this keyed component, so a new key also resets the hook's state.
 */
const SessionPage = (address: SessionAddress) => (
  <ConferenceSessionView session={useConferenceSession(address)} />
);

/**
 * Shows a session or one of its broadcasts. Each broadcast has its own `key`, so that no state of another broadcast
 * remains.
 */
export default function ConferenceSessionPage() {
  const { slug = '', sessionId: id } = useParams();
  const [query] = useSearchParams();
  const sessionId = parsePositiveIntegerParam(id);
  const broadcastId = parsePositiveIntegerParam(query.get('broadcast'));
  if (sessionId === undefined) {
    return (
      <ConferenceShell>
        <ConferenceNotFound />
      </ConferenceShell>
    );
  }
  // A missing or malformed broadcast number isn't an error: `?broadcast=01` gives the same key as
  // no parameter, such as `harbour-day:7:current`.
  const identity = [slug, sessionId, broadcastId ?? 'current'].join(':');
  return <SessionPage key={identity} slug={slug} sessionId={sessionId} broadcastId={broadcastId} />;
}

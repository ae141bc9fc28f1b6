import { useEffect, useState } from 'react';
import type { LoadedSession } from './useConferenceSession.ts';

/** How long the first words may take after the connection has opened. Nobody may be speaking. */
const wordsPatienceMs = 1000;

/** Whether the live transcript has appeared, or won't appear soon. Other parts of the page load only after that. */
export function useHasTranscriptLoaded({ streaming, broadcast }: LoadedSession): boolean {
  const { segments, partial } = broadcast.live;
  const isAnswered = broadcast.connection !== 'connecting';
  const [hasLoaded, setLoaded] = useState(false);
  useEffect(() => {
    if (!isAnswered) return undefined;
    const timer = setTimeout(() => setLoaded(true), wordsPatienceMs);
    return () => clearTimeout(timer);
  }, [isAnswered]);
  // Never set this back to false. Otherwise the assistant would disappear with the user's unsent text.
  if (!hasLoaded && (!streaming || segments.length > 0 || partial)) setLoaded(true);
  return hasLoaded;
}

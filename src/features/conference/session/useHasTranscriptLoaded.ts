import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { useLasting } from '#ui/status/useLasting.ts';
import type { LoadedSession } from './useConferenceSession.ts';

/** How long the first words may take after the connection has opened. Nobody may be speaking. */
const wordsPatienceMs = 1000;

/** Whether the live transcript has appeared, or won't appear soon. Other parts of the page load only after that. */
export function useHasTranscriptLoaded({ streaming, broadcast }: LoadedSession): boolean {
  const { segments, partial } = broadcast.live;
  const isAnswered = broadcast.connection !== 'connecting';
  const hasWaited = useLasting(isAnswered, wordsPatienceMs);
  // Never return to false. Otherwise the assistant would disappear with the user's unsent text.
  return useWasTrue(hasWaited || !streaming || segments.length > 0 || partial !== undefined);
}

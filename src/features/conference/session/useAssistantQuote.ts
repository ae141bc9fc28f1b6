import { useCallback, useState } from 'react';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import type { ConferenceTranscriptQuote } from './transcriptQuote.ts';

/**
 * Whether the quoted line is still in the transcript. The assistant refuses questions about a line that has been
 * corrected.
 */
const isStillInTranscript = ({ segments }: ConferenceLiveState, quote: ConferenceTranscriptQuote) =>
  segments.findLast(({ segment_id }) => segment_id === quote.segment_id)?.event_sequence ===
  Number(quote.event_sequence);

/**
 * Returns whether the assistant is open, and the transcript line that the user asks about. `live` is the transcript of
 * a live broadcast, whose lines may still change.
 */
export function useAssistantQuote(broadcastId: number, live?: ConferenceLiveState) {
  const [open, setOpen] = useState(false);
  const [quote, setQuote] = useState<ConferenceTranscriptQuote>();
  const clearQuote = useCallback(() => setQuote(undefined), []);
  /** Opens the assistant with a question about a line. */
  const askAbout = useCallback(
    (line: Omit<ConferenceTranscriptQuote, 'kind' | 'broadcast_id'>) => {
      setQuote({ kind: 'transcript', broadcast_id: broadcastId, ...line });
      setOpen(true);
    },
    [broadcastId],
  );
  const isQuotable =
    quote?.broadcast_id === broadcastId && (!live || isStillInTranscript(live, quote));
  if (quote && !isQuotable) setQuote(undefined);
  return { open, setOpen, quote, clearQuote, askAbout };
}

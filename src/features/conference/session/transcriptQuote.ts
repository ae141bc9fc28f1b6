import type { ConferenceChatTranscriptSourceRecord } from '../assistant/client/records.ts';

/**
 * A transcript line that the user asks the assistant about. `event_sequence` is 0 for a line of the finished
 * transcript.
 */
export type ConferenceTranscriptQuote = ConferenceChatTranscriptSourceRecord;

import type { ConferenceChatTranscriptSourceRecord } from '../assistant/client/records.ts';

/** A line of the transcript that somebody asks the assistant about, with its speaker as the reader sees the name. */
export type ConferenceTranscriptQuote = ConferenceChatTranscriptSourceRecord;

import type { ConferenceChatTranscriptSourceRecord } from '../assistant/client/records.ts';

/** A line of the transcript that somebody asks the assistant about. No event brought a line of the finished one: 0. */
export type ConferenceTranscriptQuote = ConferenceChatTranscriptSourceRecord;

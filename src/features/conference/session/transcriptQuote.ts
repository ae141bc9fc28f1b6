/** A line of the transcript that somebody asks the assistant about. */
export interface ConferenceTranscriptQuote {
  kind: 'transcript';
  broadcast_id: number;
  segment_id: string;
  /** Of the event that brought the line; 0 for a line of the finished transcript. */
  event_sequence: bigint;
  start_ms: number;
  duration_ms: number;
  /** As the reader sees the name; may be empty. */
  speaker: string;
  excerpt: string;
}

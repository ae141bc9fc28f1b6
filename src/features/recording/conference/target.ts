/** The session of a public conference that a recording belongs to. */
export interface ConferenceRecordingTarget {
  conference_id: number;
  conference_slug: string;
  conference_name: string;
  session_id: number;
  /** The title of the recording's moment, unless it is blank. */
  session_title: string;
  venue_id?: number;
  broadcast_id?: number;
  new_broadcast?: true;
  /** The number that the broadcast will carry. */
  broadcast_sequence?: number;
}

/** As much of a room's track as is needed to show or play it. */
interface MediaTrack {
  attach: (element: HTMLMediaElement) => unknown;
  detach: (element: HTMLMediaElement) => unknown;
}

/** A picture that somebody sends into a media room. */
export interface ConferenceVideoFeed {
  id: string;
  track: MediaTrack;
  /** The viewer's own. */
  local: boolean;
  /** Nothing is seen of it at the moment. */
  muted: boolean;
  source: 'camera' | 'screen_share' | 'unknown';
  /** Empty when the service does not say. */
  participantName: string;
}

export interface ConferenceAudioFeed {
  id: string;
  track: MediaTrack;
}

/** The functions of a room's track that are needed to show or play the track. */
interface MediaTrack {
  attach: (element: HTMLMediaElement) => unknown;
  detach: (element: HTMLMediaElement) => unknown;
}

/** A picture that a participant sends to a media room. */
export interface ConferenceVideoFeed {
  id: string;
  track: MediaTrack;
  /** Whether this is the viewer's own picture. */
  local: boolean;
  /** Whether the picture is currently off. */
  muted: boolean;
  source: 'camera' | 'screen_share' | 'unknown';
  /** Empty if the service doesn't know the name. */
  participantName: string;
}

export interface ConferenceAudioFeed {
  id: string;
  track: MediaTrack;
}

import '#base/unbuilt.ts';

interface ConferenceAudienceQrProps {
  conferenceSlug: string;
  sessionId: number;
  sessionTitle: string;
}

/** Invites the audience of a session. */
export const ConferenceAudienceQr = (_props: ConferenceAudienceQrProps): null => null;

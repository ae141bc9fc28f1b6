import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';

interface ConferenceAudienceQrProps {
  conferenceSlug: string;
  sessionId: number;
  sessionTitle: string;
}

/** Leads the audience to a session: as a link, and as a code that a phone reads. */
export const ConferenceAudienceQr: FunctionComponent<ConferenceAudienceQrProps> = () => null;

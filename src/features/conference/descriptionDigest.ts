import { conferenceDescriptionExcerpt } from './descriptionExcerpt.ts';
import { type ConferenceParticipant, readConferenceParticipants } from './guests/participants.ts';

export interface ConferenceDigest {
  /** Plain text. */
  summary: string;
  participants: ConferenceParticipant[];
  /** Stands above them. */
  participantsLabel?: string;
  /** What they speak about. */
  topics: string[];
}

const mostTopics = 6;

/** What the pages of conferences tell of a description. */
export function conferenceDescriptionDigest(description: string, limit = 260): ConferenceDigest {
  const { participants, participantsLabel } = readConferenceParticipants(description);
  const topics = new Set(participants.flatMap((participant) => participant.topics));
  return {
    summary: conferenceDescriptionExcerpt(description, limit),
    participants,
    participantsLabel,
    topics: [...topics].slice(0, mostTopics),
  };
}

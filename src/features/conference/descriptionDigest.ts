import { conferenceDescriptionExcerpt } from './descriptionExcerpt.ts';
import { type ConferenceParticipant, readConferenceParticipants } from './guests/participants.ts';

export interface ConferenceDigest {
  /** Plain text without Markdown. */
  summary: string;
  participants: ConferenceParticipant[];
  /** Heading above the participants. */
  participantsLabel?: string;
  /** Topics of all participants, without duplicates. */
  topics: string[];
}

const mostTopics = 6;

/** Returns a summary of a conference's description, with its participants and their topics. */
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

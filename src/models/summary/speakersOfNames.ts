/** Texts that name a person whom the same message also knows as a speaker, and where. */
export const speakersOfNames: Record<string, string> = {
  ownerDisplayName: 'ownerSpeaker',
  assigneeDisplayName: 'assigneeSpeaker',
  displayName: 'speakerRef',
  speaker: 'speakerRef',
};

/** For each field with the name of a person, the field that identifies this person as a speaker. */
export const speakersOfNames: Record<string, string> = {
  ownerDisplayName: 'ownerSpeaker',
  assigneeDisplayName: 'assigneeSpeaker',
  displayName: 'speakerRef',
  speaker: 'speakerRef',
};

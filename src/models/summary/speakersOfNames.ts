/**
 * Fields with the name of a person. The values are the fields of the same message that identify this person as a
 * speaker.
 */
export const speakersOfNames: Record<string, string> = {
  ownerDisplayName: 'ownerSpeaker',
  assigneeDisplayName: 'assigneeSpeaker',
  displayName: 'speakerRef',
  speaker: 'speakerRef',
};

interface SpeakerMentionChipProps {
  name: string;
  speakerId?: string;
  sourceSpeakerId?: string;
  /** Id of the run to which the speaker ids belong. */
  runId?: string;
}

/** Highlights a speaker's name in a text. The data attributes contain the ids that are needed to rename the speaker. */
export const SpeakerMentionChip = ({
  name,
  speakerId,
  sourceSpeakerId,
  runId,
}: SpeakerMentionChipProps) => (
  <span
    data-speaker-id={speakerId}
    data-source-speaker-id={sourceSpeakerId}
    data-speaker-run-id={runId}
    className="vl-speaker-mention rounded-sm bg-accent-soft px-1 text-accent-dark"
  >
    {name.replace(/^@/, '')}
  </span>
);

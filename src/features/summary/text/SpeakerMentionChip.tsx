interface SpeakerMentionChipProps {
  name: string;
  speakerId?: string;
  sourceSpeakerId?: string;
  /** The run in which the ids hold. */
  runId?: string;
}

/** A speaker whom a text mentions. Whoever renames speakers finds them by the ids. */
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

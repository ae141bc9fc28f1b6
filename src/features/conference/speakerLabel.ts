import {
  defaultSpeakerLabel,
  type TranscriptSpeakerLabel,
} from '#features/moments/transcript/speakerLabels.ts';

interface SpokenSegment {
  speaker_id?: string;
  speaker_display_name?: string;
}

interface NamedSpeakers {
  session: { speakers: readonly { speaker_id?: string; name: string }[] };
  speaker_bindings: readonly {
    /** Id of the speaker in the transcript. */
    transcript_speaker_id: string;
    /** Id of the speaker in the programme. */
    speaker_id: string;
    origin: 'manual' | 'voiceprint';
  }[];
}

/**
 * Returns the speaker's name from the programme, or else from the transcript. A name that was only recognised by voice
 * is marked as tentative.
 */
export function conferenceSpeakerLabel(
  segment: SpokenSegment,
  { session, speaker_bindings }: NamedSpeakers,
  hint: string,
): TranscriptSpeakerLabel | undefined {
  const binding = speaker_bindings.find(
    ({ transcript_speaker_id }) => transcript_speaker_id === segment.speaker_id,
  );
  const speaker =
    binding && session.speakers.find((listed) => listed.speaker_id === binding.speaker_id);
  if (!speaker) return defaultSpeakerLabel(segment);
  return binding.origin === 'voiceprint'
    ? { text: speaker.name, tentative: true, hint }
    : { text: speaker.name };
}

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
    /** As the transcript calls whoever speaks. */
    transcript_speaker_id: string;
    /** As the programme lists them. */
    speaker_id: string;
    origin: 'manual' | 'voiceprint';
  }[];
}

/**
 * Who speaks: by the name in the programme where it is known, else as the transcript calls them. The hint says that the
 * name is only likely: a voice was recognised, and nobody has confirmed it.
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

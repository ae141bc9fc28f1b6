interface SpokenSegment {
  speaker_id?: string;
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
 * The name in the programme of whoever speaks, where it is known. The hint says that the name is only likely: a voice was
 * recognised, and nobody has confirmed it.
 */
export function conferenceSpeakerLabel(
  { speaker_id }: SpokenSegment,
  { session, speaker_bindings }: NamedSpeakers,
  hint: string,
): { text: string } | undefined {
  const binding = speaker_bindings.find(
    ({ transcript_speaker_id }) => transcript_speaker_id === speaker_id,
  );
  const speaker =
    binding && session.speakers.find((listed) => listed.speaker_id === binding.speaker_id);
  if (!speaker) return undefined;
  const isLikely = binding!.origin === 'voiceprint' && hint !== '';
  return { text: isLikely ? `${speaker.name} · ${hint}` : speaker.name };
}

/*
 * Picks the title of a suggestion from whichever payload member is set. A voiceprint goes through
 * `voiceName`, which prefers the suggested name and otherwise words the speaker id of the first
 * occurrence; other suggestions use their first defined text, with `dedupe_key` as the last
 * resort.
 */
import type { Translate } from '#texts/texts.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { Suggestion } from './suggestion.ts';

/** A name that a machine gave: "spk_3", "Speaker 3", "3". */
const systemSpeaker = /^(?:speaker|spk|sp|unknown|t)?[-_ ]?(\d+)$/i;

/**
 * For "spk_3" the pattern captures "3", which goes into a translated label. An id such as "Agnes"
 * doesn't match and is left to `speakerLabel`.
 */
function voiceName(voice: NonNullable<Suggestion['voiceprint']>, t: Translate): string {
  if (voice.suggested_display_name) return voice.suggested_display_name;
  const speakerId = voice.occurrences[0]?.speaker_id.trim() ?? '';
  const id = systemSpeaker.exec(speakerId)?.[1];
  if (id) return t('suggestions.voiceprint.systemSpeaker', { id });
  return speakerLabel(speakerId) || t('suggestions.voiceprint.unnamed');
}

/** What a suggestion is about, in a few words. */
export function suggestionTitle(suggestion: Suggestion, t: Translate): string {
  const { voiceprint, relation_edge: edge } = suggestion;
  if (voiceprint) return voiceName(voiceprint, t);
  return (
    suggestion.relation?.person_name ??
    suggestion.hotword?.phrase ??
    suggestion.todo?.title ??
    suggestion.goal?.title ??
    suggestion.schedule_event?.title ??
    (edge && `${edge.from_person_name} · ${edge.to_person_name}`) ??
    suggestion.dedupe_key
  );
}

/*
 * Derives the texts that describe a suggestion: its title, description, role, accept button and
 * short facts. The functions are pure; they read the payload member that is set and take the
 * translate function as a parameter where they need one. They rely on optional members being
 * undefined when there is nothing to show.
 */
import { roleLabel } from '#features/people/edit/roles.ts';
import { formatDateTime } from '#i18n/dates.ts';
import type { Translate } from '#i18n/texts.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import type { Suggestion } from './suggestion.ts';

/** Matches names that the service has generated, such as "spk_3", "Speaker 3" or "3". */
const systemSpeaker = /^(?:speaker|spk|sp|unknown|t)?[-_ ]?(\d+)$/i;

/**
 * Tries the suggested name, then a number captured from the speaker id, then `speakerLabel`, and
 * at last a text for unnamed voices. An id of spaces is trimmed to an empty string and so can
 * reach that last text.
 */
function voiceName(voice: NonNullable<Suggestion['voiceprint']>, t: Translate): string {
  if (voice.suggested_display_name) return voice.suggested_display_name;
  const speakerId = voice.occurrences[0]?.speaker_id.trim() ?? '';
  const id = systemSpeaker.exec(speakerId)?.[1];
  if (id) return t('suggestions.voiceprint.systemSpeaker', { id });
  return speakerLabel(speakerId) || t('suggestions.voiceprint.unnamed');
}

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

/**
 * Tests for the payload and not for the kind, so a relation that is to be merged into an existing
 * record gives false.
 */
export const isPersonCreate = ({ relation, action }: Suggestion): boolean =>
  relation !== undefined && action === 'create';

/** Whether the suggestion is to store the voiceprint of an unknown voice. */
export const isVoiceCreate = ({ kind, action }: Suggestion): boolean =>
  kind === 'voiceprint' && action === 'create';

/**
 * Returns the role of the suggested person, such as "colleague". Undefined if the role is unknown or says nothing
 * specific.
 */
export function suggestedRole({ relation }: Suggestion, t: Translate): string | undefined {
  // Only the first role counts. If it is "other" without a custom type, the result is undefined
  // even if a more specific role follows.
  const [role] = relation?.roles ?? [];
  const isTelling = role && (role.custom_type || !['other', 'unspecified'].includes(role.type));
  return isTelling ? roleLabel(t, role) : undefined;
}

/**
 * Hotwords have no description and give undefined. For a voiceprint, the sample text of the first
 * occurrence stands in, even if only a later one has a text.
 */
export const descriptionOf = (suggestion: Suggestion): string | undefined =>
  suggestion.relation?.description ??
  suggestion.todo?.content ??
  suggestion.goal?.description ??
  suggestion.schedule_event?.notes ??
  suggestion.relation_edge?.description ??
  suggestion.voiceprint?.occurrences[0]?.sample_text;

/**
 * A merge has the same label for each kind. Creating a person has its own label, and whatever
 * remains needs a text under `suggestions.acceptAction` for its kind.
 */
export function acceptLabel(suggestion: Suggestion, t: Translate): string {
  if (suggestion.action === 'merge_into_resource') return t('suggestions.acceptMerge');
  if (isPersonCreate(suggestion)) return t('suggestions.reviewPerson');
  return t(`suggestions.acceptAction.${suggestion.kind}`);
}

/** Returns short facts about a suggestion. The compact variant has only the date and the assignee. */
export function factsOf(suggestion: Suggestion, compact: boolean, t: Translate): string[] {
  const { todo, voiceprint, mention_count: mentions, producers } = suggestion;
  const assignee = todo?.assignee_display_name;
  const date = formatDateTime(suggestion.schedule_event?.start_at ?? todo?.due_at);
  const plan = [
    ...(date ? [date] : []),
    ...(assignee ? [t('suggestions.assignee', { name: assignee })] : []),
  ];
  if (compact) return plan;
  const time = formatDateTime(suggestion.first_suggested_at ?? suggestion.updated_at);
  // A voiceprint shows neither mentions nor producers. For others, `kg` is left out: 2 mentions
  // with the producer `kg` give just the fact about the mentions.
  const origin = voiceprint
    ? []
    : [
        ...(mentions > 0 ? [t('suggestions.mentions', { n: mentions })] : []),
        ...producers
          .filter((producer) => producer !== 'kg')
          .map((producer) => t(`suggestions.producer.${producer}`)),
      ];
  return [...(time ? [t('suggestions.suggestedAt', { time })] : []), ...origin, ...plan];
}

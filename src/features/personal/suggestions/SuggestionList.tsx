import { useState } from 'react';
import type { SuggestionAcceptOverrides } from '../store/acceptance.ts';
import { PersonReviewSheet } from './PersonReviewSheet.tsx';
import type { Suggestion } from './suggestion.ts';
import type { OccurrencePlace } from './SuggestionEvidence.tsx';
import { SuggestionRow } from './SuggestionRow.tsx';
import { isPersonCreate, isVoiceCreate } from './suggestionWords.ts';
import { VoiceprintSuggestionSheet } from './VoiceprintSuggestionSheet.tsx';
import './suggestions.css';

interface SuggestionListProps extends OccurrencePlace {
  items: readonly Suggestion[];
  busyIds: readonly string[];
  /** Whether to show each suggestion in one line. */
  compact?: boolean;
  /** Resolves to whether the suggestion was accepted. */
  onAccept: (suggestion: Suggestion, overrides?: SuggestionAcceptOverrides) => Promise<boolean>;
  onDismiss: (suggestion: Suggestion) => void;
}

/**
 * Lists suggestions that the user can accept or dismiss. A new person or voice opens in a form before it is accepted.
 */
export function SuggestionList({
  items,
  busyIds,
  compact = false,
  resolveVoiceprintStartMs,
  onAccept,
  onDismiss,
}: SuggestionListProps) {
  const [person, setPerson] = useState<Suggestion>();
  const [voice, setVoice] = useState<Suggestion>();
  /** Ids of suggested people who should not get the voiceprint that the service has found for them. */
  const [unlinked, setUnlinked] = useState<readonly string[]>([]);

  const linkOf = ({ relation, suggestion_id }: Suggestion) =>
    relation?.source_voiceprint_feature_id
      ? { also_link_voiceprint: !unlinked.includes(suggestion_id) }
      : undefined;

  const listed = (opened: Suggestion) =>
    items.find(({ suggestion_id }) => suggestion_id === opened.suggestion_id);
  /**
   * Returns the latest version of a suggestion. Each new mention changes the etag, and the service refuses an outdated
   * etag.
   */
  const newest = (opened: Suggestion) => listed(opened) ?? opened;

  function answer(suggestion: Suggestion): void {
    if (isPersonCreate(suggestion)) setPerson(suggestion);
    else if (isVoiceCreate(suggestion)) setVoice(suggestion);
    else void onAccept(suggestion, linkOf(suggestion));
  }

  return (
    <>
      <ul className="divide-y divide-line">
        {items.map((suggestion) => {
          const { suggestion_id: id } = suggestion;
          return (
            <SuggestionRow
              key={id}
              suggestion={suggestion}
              busy={busyIds.includes(id)}
              compact={compact}
              linksVoice={!unlinked.includes(id)}
              onLinkVoice={(links) =>
                setUnlinked(links ? unlinked.filter((each) => each !== id) : [...unlinked, id])
              }
              onAccept={() => answer(suggestion)}
              onDismiss={() => onDismiss(suggestion)}
              resolveVoiceprintStartMs={resolveVoiceprintStartMs}
            />
          );
        })}
      </ul>
      <PersonReviewSheet
        suggestion={person}
        isDecided={person !== undefined && !listed(person)}
        saving={person !== undefined && busyIds.includes(person.suggestion_id)}
        onClose={() => setPerson(undefined)}
        onAccept={(suggestion, relation) =>
          onAccept(newest(suggestion), { relation_override: relation, ...linkOf(suggestion) })
        }
      />
      <VoiceprintSuggestionSheet
        suggestion={voice}
        onClose={() => setVoice(undefined)}
        onCreate={(suggestion, override) => {
          setVoice(undefined);
          void onAccept(newest(suggestion), { voiceprint_override: override });
        }}
      />
    </>
  );
}

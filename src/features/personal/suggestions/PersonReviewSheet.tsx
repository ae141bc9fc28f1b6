import { useMemo } from 'react';
import type { ProfileRelationInput } from '#records/people/calls.ts';
import { PersonFormSheet } from '#features/people/edit/PersonFormSheet.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#texts/texts.ts';
import type { Suggestion } from './suggestion.ts';

interface PersonReviewSheetProps {
  /** The sheet is open as long as there is one. */
  suggestion?: Suggestion;
  saving: boolean;
  onClose: () => void;
  /** Tells whether the person was added. */
  onAccept: (suggestion: Suggestion, relation: ProfileRelationInput) => Promise<boolean>;
}

/** Has the user look at a suggested person before they are added. */
export function PersonReviewSheet({
  suggestion,
  saving,
  onClose,
  onAccept,
}: PersonReviewSheetProps) {
  const { t } = useTranslation();
  const relations = useProfileStore((store) => store.profile?.relations);
  const existingNames = useMemo(
    () => relations?.map(({ person_name }) => person_name) ?? [],
    [relations],
  );
  const initial = useMemo(
    () => ({
      person_name: suggestion?.relation?.person_name ?? '',
      roles: suggestion?.relation?.roles ?? [],
      aliases: [],
      reciprocal_roles: [],
    }),
    [suggestion?.relation],
  );
  return (
    <PersonFormSheet
      open={suggestion !== undefined}
      title={t('suggestions.reviewPersonTitle')}
      submitLabel={t('suggestions.confirmAddPerson')}
      initial={initial}
      evidence={suggestion?.evidence}
      existingNames={existingNames}
      saving={saving}
      onClose={onClose}
      onSubmit={async (relation) => (suggestion ? onAccept(suggestion, relation) : false)}
    />
  );
}

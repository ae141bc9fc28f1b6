import { useEffect, useMemo } from 'react';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import { PersonFormSheet } from '#features/people/edit/PersonFormSheet.tsx';
import { draftOf } from '#features/people/edit/personDraft.ts';
import { personNameKey } from '#features/people/edit/personName.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import type { Suggestion } from './suggestion.ts';

interface PersonReviewSheetProps {
  /** The suggested person. The sheet is open while this is set. */
  suggestion?: Suggestion;
  /** Whether another device has accepted or dismissed the suggestion while the sheet was open. */
  isDecided: boolean;
  saving: boolean;
  onClose: () => void;
  /** Resolves to whether the person was added. */
  onAccept: (suggestion: Suggestion, relation: ProfileRelationInput) => Promise<boolean>;
}

async function latestPeople(): Promise<ProfileRelationInput[]> {
  await useProfileStore.getState().loadProfile({ force: true });
  return useProfileStore.getState().profile?.relations ?? [];
}

/**
 * Whether a person with the same data already exists, for example because the response to an earlier request was lost.
 */
const isAmong = (people: readonly ProfileRelationInput[], sought: ProfileRelationInput): boolean =>
  people.some((person) => JSON.stringify(draftOf(person)) === JSON.stringify(draftOf(sought)));

/** Lets the user check and edit a suggested person before adding them. */
export function PersonReviewSheet({
  suggestion,
  isDecided,
  saving,
  onClose,
  onAccept,
}: PersonReviewSheetProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const [isAdding, run] = useOneAtATime();
  const isOpen = suggestion !== undefined;
  const { profile, loadProfile } = useProfileStore();
  const relations = profile?.relations;
  useEffect(() => {
    if (isOpen) void loadProfile();
  }, [isOpen, loadProfile]);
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

  /** Adds the person without the suggestion, because another device has already accepted or dismissed it. */
  async function addAnew(relation: ProfileRelationInput, form: string): Promise<boolean> {
    const isNamesake = (name: string) =>
      personNameKey(name) === personNameKey(relation.person_name);
    const people = await latestPeople();
    if (isAmong(people, relation)) return true;
    // If another device has just added a person with this name, keep the form open. The form then warns the user.
    const isNews = people.some(({ person_name }) => isNamesake(person_name));
    if (isNews && !existingNames.some(isNamesake)) return false;
    return withErrorToast(
      useProfileStore.getState().createRelation(relation, form),
      t('common.saveFailed'),
    );
  }

  async function accept(chosen: Suggestion, relation: ProfileRelationInput): Promise<boolean> {
    if (await onAccept(chosen, relation)) return true;
    const isOpen = chosen.suggestion_id in usePersonalizationStore.getState().suggestions;
    return !isOpen && isAmong(await latestPeople(), relation);
  }
  return (
    <PersonFormSheet
      open={isOpen}
      title={t('suggestions.reviewPersonTitle')}
      submitLabel={t('suggestions.confirmAddPerson')}
      initial={initial}
      evidence={suggestion?.evidence}
      existingNames={existingNames}
      saving={saving || isAdding}
      onClose={onClose}
      onSubmit={async (relation, form) => {
        if (!suggestion) return false;
        if (!isDecided) return accept(suggestion, relation);
        return (await run(() => addAnew(relation, form))) ?? false;
      }}
    />
  );
}

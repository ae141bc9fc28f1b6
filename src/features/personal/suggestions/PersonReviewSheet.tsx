import { useEffect, useMemo } from 'react';
import { isSameJson } from '#base/isSameJson.ts';
import { draftOf } from '#features/people/edit/personDraft.ts';
import { PersonFormSheet } from '#features/people/edit/PersonFormSheet.tsx';
import { personNameKey } from '#features/people/edit/personName.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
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
 * Whether one of the people has the same data. This is the case if the person was added, but the response of the service
 * was lost.
 */
const includesPerson = (
  people: readonly ProfileRelationInput[],
  person: ProfileRelationInput,
): boolean => people.some((each) => isSameJson(draftOf(each), draftOf(person)));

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

  async function acceptSuggestion(
    chosen: Suggestion,
    person: ProfileRelationInput,
  ): Promise<boolean> {
    if (await onAccept(chosen, person)) return true;
    const isStillOpen = chosen.suggestion_id in usePersonalizationStore.getState().suggestions;
    return !isStillOpen && includesPerson(await latestPeople(), person);
  }

  /** Adds the person without the suggestion, because another device has already accepted or dismissed it. */
  async function addWithoutSuggestion(
    person: ProfileRelationInput,
    formId: string,
  ): Promise<boolean> {
    const people = await latestPeople();
    if (includesPerson(people, person)) return true;
    const hasNamesake = (names: readonly string[]) =>
      names.some((name) => personNameKey(name) === personNameKey(person.person_name));
    // If another device has just added a person with this name, keep the form open. The form then warns the user.
    const isNamesakeNew =
      hasNamesake(people.map(({ person_name }) => person_name)) && !hasNamesake(existingNames);
    if (isNamesakeNew) return false;
    return withErrorToast(
      useProfileStore.getState().createRelation(person, formId),
      t('common.saveFailed'),
    );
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
      onSubmit={async (person, formId) => {
        if (!suggestion) return false;
        if (!isDecided) return acceptSuggestion(suggestion, person);
        return (await run(() => addWithoutSuggestion(person, formId))) ?? false;
      }}
    />
  );
}

/*
 * Connects the person form to the profile store. The passed `relation` serves mainly to find the
 * live entry by id, and that entry decides the title, the etag and whether a submit updates or
 * creates. The form receives only the fields that can be saved, and hears back whether the save
 * succeeded.
 */
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { relationInput } from './personDraft.ts';
import { PersonFormSheet } from './PersonFormSheet.tsx';

interface RelationSheetProps {
  /** Undefined for a new person. */
  relation?: ProfileRelation;
  open: boolean;
  onClose: () => void;
}

const emptyPerson = { person_name: '', roles: [] };

/** Creates or edits a person in a dialog. If the person has been deleted elsewhere, saving creates them again. */
export function RelationSheet({ relation, open, onClose }: RelationSheetProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const [saving, saveAlone] = useOneAtATime();
  // Without a loaded profile the list is empty, so no person is found and no name counts as taken.
  const relations = useProfileStore((state) => state.profile?.relations) ?? [];
  const current = relations.find(({ relation_id }) => relation_id === relation?.relation_id);
  // If the person has vanished from the store, the passed copy still fills the form, so its
  // content isn't lost.
  const shown = current ?? relation;
  return (
    <PersonFormSheet
      hidesWhileSaving
      open={open}
      onClose={onClose}
      title={t(current ? 'profile.editRelation' : 'profile.newRelation')}
      submitLabel={t('common.save')}
      saving={saving}
      etag={current?.etag}
      initial={shown ? relationInput(shown) : emptyPerson}
      existingNames={relations
        .filter((other) => other !== current)
        .map(({ person_name }) => person_name)}
      onSubmit={async (person, formId) => {
        // Read at the time of the submit, as the actions aren't needed for rendering.
        const { createRelation, updateRelation } = useProfileStore.getState();
        const isSaved = await saveAlone(() =>
          withErrorToast(
            current ? updateRelation(current.relation_id, person) : createRelation(person, formId),
            t('common.saveFailed'),
          ),
        );
        // A run that yields no result counts as not saved.
        return isSaved ?? false;
      }}
    />
  );
}

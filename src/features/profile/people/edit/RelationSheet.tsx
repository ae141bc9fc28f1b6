/*
 * Joins the person form to the profile store. The form's values go to the store's create or update
 * call, and the boolean that comes back is returned to the form. Whether a relation was passed
 * decides the title, the starting values and which of the two calls is made.
 */
import type { ProfileRelation } from '#features/people/relation.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useProfileStore } from '../../profileStore.ts';
import { PersonFormSheet } from './PersonFormSheet.tsx';

interface RelationSheetProps {
  /** Absent for somebody new. */
  relation?: ProfileRelation;
  open: boolean;
  onClose: () => void;
}

/**
 * One object outside the component, so the form gets the same `initial` at each render for a new
 * person.
 */
const nobody = { person_name: '', roles: [] };

/** Makes or changes a person around the user. */
export function RelationSheet({ relation, open, onClose }: RelationSheetProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const saving = useProfileStore((state) => state.savingResource);
  // The fallback stands outside the selector: the selector then returns a steady undefined while
  // there is no profile, not a new array at each call.
  const relations = useProfileStore((state) => state.profile?.relations) ?? [];
  const initial = relation && {
    person_name: relation.person_name,
    roles: relation.roles,
    aliases: relation.aliases,
    reciprocal_roles: relation.reciprocal_roles,
    description: relation.description,
  };
  return (
    <PersonFormSheet
      open={open}
      onClose={onClose}
      title={t(relation ? 'profile.editRelation' : 'profile.newRelation')}
      submitLabel={t('common.save')}
      saving={saving}
      initial={initial ?? nobody}
      existingNames={relations
        .filter(({ relation_id }) => relation_id !== relation?.relation_id)
        .map(({ person_name }) => person_name)}
      onSubmit={async (person) => {
        const store = useProfileStore.getState();
        const isSaved = relation
          ? await store.updateRelation(relation.relation_id, person)
          : await store.createRelation(person);
        if (!isSaved) {
          // The state is asked for again because `store` was taken before the call and need not
          // hold an error that was set during it.
          const { goalActionError } = useProfileStore.getState();
          report(goalActionError, undefined, { message: t('common.saveFailed') });
        }
        return isSaved;
      }}
    />
  );
}

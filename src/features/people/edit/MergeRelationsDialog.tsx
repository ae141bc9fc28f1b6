import { useState } from 'react';
import type { ProfileRelation } from '#models/people/relation.ts';
import { useTranslation } from '#i18n/texts.ts';
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { mergeRelationDraft } from './mergeRelationDraft.ts';
import { nameAmong } from './nameAmong.ts';
import { PersonForm } from './PersonForm.tsx';

/** With more people than this, there is a search field. */
const fewPeople = 8;

interface MergeRelationsDialogProps {
  open: boolean;
  /** The person who remains after the merge. Undefined if this person has been deleted elsewhere. */
  target?: ProfileRelation;
  relations: readonly ProfileRelation[];
  onClose: () => void;
}

/** Merges several people into one. The user first selects the people, and then edits the result. */
export function MergeRelationsDialog({
  open,
  target,
  relations,
  onClose,
}: MergeRelationsDialogProps) {
  const { t } = useTranslation();
  const saving = useProfileStore((state) => state.savingResource);
  // Id of the target whose merge result is shown.
  const [previewed, setPreviewed] = useState<string>();
  const previewing = target !== undefined && previewed === target.relation_id;
  const close = () => {
    setPreviewed(undefined);
    onClose();
  };
  return (
    <EditorSheet
      open={open && target !== undefined}
      offersUnsaved={open && target === undefined}
      title={t(previewing ? 'profile.mergePreviewTitle' : 'profile.mergeRelations')}
      saving={saving}
      onClose={close}
    >
      {target && (
        <MergeSteps
          key={target.relation_id}
          target={target}
          relations={relations}
          saving={saving}
          previewing={previewing}
          onPreview={(isShown) => setPreviewed(isShown ? target.relation_id : undefined)}
          onClose={close}
        />
      )}
    </EditorSheet>
  );
}

interface MergeStepsProps extends Omit<MergeRelationsDialogProps, 'open'> {
  target: ProfileRelation;
  saving: boolean;
  previewing: boolean;
  onPreview: (previewing: boolean) => void;
}

function MergeSteps({
  target,
  relations,
  saving,
  previewing,
  onPreview,
  onClose,
}: MergeStepsProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const [chosen, setChosen] = useState<readonly string[]>([]);
  const [query, setQuery] = useState('');
  const others = relations.filter(({ relation_id }) => relation_id !== target.relation_id);
  const isChosen = ({ relation_id }: ProfileRelation) => chosen.includes(relation_id);
  const sources = others.filter(isChosen);

  if (previewing) {
    const ids = chosen.filter((id) => sources.some(({ relation_id }) => relation_id === id));
    return (
      <PersonForm
        initial={mergeRelationDraft(target, sources)}
        etag={[target, ...sources].map(({ etag }) => etag).join(' ')}
        evidence={[target, ...sources].flatMap(({ evidence }) => evidence)}
        existingNames={others.filter((other) => !isChosen(other)).map((other) => other.person_name)}
        saving={saving}
        submitLabel={t('profile.confirmMerge')}
        cancelLabel={t('onboard.previous')}
        onCancel={() => onPreview(false)}
        onDone={onClose}
        onSubmit={async (person) => {
          const { mergeRelations } = useProfileStore.getState();
          const merging = mergeRelations(target.relation_id, ids, person);
          const isMerged = await withErrorToast(merging, t('common.saveFailed'));
          const known = useProfileStore.getState().profile?.relations ?? [];
          // If all selected people have been deleted elsewhere, the user has to select others.
          if (!isMerged && !known.some(({ relation_id }) => ids.includes(relation_id)))
            onPreview(false);
          return isMerged;
        }}
      />
    );
  }
  const nameOf = nameAmong(t, relations);
  const toggle = (id: string) =>
    setChosen(chosen.includes(id) ? chosen.filter((each) => each !== id) : [...chosen, id]);
  return (
    <div className="grid gap-4">
      <p className="text-muted">{t('profile.mergeRelationsHint', { name: target.person_name })}</p>
      {others.length > fewPeople && (
        <TextField
          type="search"
          aria-label={t('profilePeople.search')}
          placeholder={t('profilePeople.search')}
          value={query}
          onChange={({ target }) => setQuery(target.value)}
        />
      )}
      <ul className="-mx-2 max-h-[50vh] overflow-y-auto">
        {others
          .filter(({ etag }) => etag)
          .filter((other) => hasEveryWord([other.person_name, ...other.aliases], query))
          .map((other) => (
            <li key={other.relation_id}>
              <label className="vl-people__way cursor-pointer">
                <input
                  type="checkbox"
                  className="size-4 accent-accent"
                  checked={isChosen(other)}
                  onChange={() => toggle(other.relation_id)}
                />
                <span aria-hidden>
                  <Avatar name={other.person_name} size={28} />
                </span>
                <span className="min-w-0 flex-1 truncate font-medium">{nameOf(other)}</span>
                <span className="text-xs text-muted">
                  {t('profile.personEvidenceCount', { n: other.evidence.length })}
                </span>
              </label>
            </li>
          ))}
      </ul>
      <SheetActions
        busy={saving}
        disabled={sources.length === 0}
        onCancel={onClose}
        onConfirm={() => onPreview(true)}
      >
        {t('profile.previewMerge')}
      </SheetActions>
    </div>
  );
}

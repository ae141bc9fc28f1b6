import { useState } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { hasEveryWord } from '#i18n/hasEveryWord.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelationInput } from '#models/people/calls.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { Avatar } from '#ui/status/Avatar.tsx';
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

/** What the user has chosen in the two steps of a merge. */
interface Merge {
  targetId?: string;
  /** Ids of the people who are merged into the target, in the order in which the user has chosen them. */
  sourceIds: readonly string[];
  /** The search text above the list of people. */
  query: string;
  step: 'choosePeople' | 'editResult';
}

const isChoosing = ({ step }: Merge): boolean => step === 'choosePeople';

/** Merges several people into one. The user first selects the people, and then edits the result. */
export function MergeRelationsDialog({
  open,
  target,
  relations,
  onClose,
}: MergeRelationsDialogProps) {
  const { t } = useTranslation();
  const saving = useProfileStore((state) => state.savingResource);
  const targetId = open ? target?.relation_id : undefined;
  const newMerge: Merge = { targetId, sourceIds: [], query: '', step: 'choosePeople' };
  const [merge, setMerge] = useState(newMerge);
  if (merge.targetId !== targetId) setMerge(newMerge);

  return (
    <EditorSheet
      open={targetId !== undefined}
      // The dialog also closes when the target has been deleted elsewhere. `open` is still set then.
      offersUnsaved={open}
      title={t(isChoosing(merge) ? 'profile.mergeRelations' : 'profile.mergePreviewTitle')}
      saving={saving}
      onClose={onClose}
    >
      {target && (
        <MergeSteps
          target={target}
          others={relations.filter((other) => other !== target)}
          merge={merge}
          onChange={(changes) => setMerge((before) => ({ ...before, ...changes }))}
          saving={saving}
          onClose={onClose}
        />
      )}
    </EditorSheet>
  );
}

interface StepProps {
  target: ProfileRelation;
  /** All people except the target. */
  others: readonly ProfileRelation[];
  merge: Merge;
  onChange: (changes: Partial<Merge>) => void;
  saving: boolean;
  onClose: () => void;
}

function MergeSteps(step: StepProps) {
  const isHidden = isChoosing(step.merge);
  const wasShown = useWasTrue(!isHidden);
  return (
    <>
      {isHidden && <PeopleChoice {...step} />}
      {/* The form stays mounted, so that the user's changes are still there after a step back. */}
      {wasShown && (
        <div hidden={isHidden}>
          <MergedPersonForm {...step} />
        </div>
      )}
    </>
  );
}

/** Lets the user choose the people who are merged into the target. */
function PeopleChoice({ target, others, merge, onChange, saving, onClose }: StepProps) {
  const { t } = useTranslation();
  const { sourceIds, query } = merge;
  const isLoading = useProfileStore((state) => state.loadingMoreRelations);
  const nameOf = nameAmong(t, [target, ...others]);
  const matches = others
    // A merge compares etags, to notice changes by other devices.
    .filter(({ etag }) => etag)
    .filter((other) => hasEveryWord([other.person_name, ...other.aliases], query));
  const toggle = (id: string) =>
    onChange({
      sourceIds: sourceIds.includes(id)
        ? sourceIds.filter((each) => each !== id)
        : [...sourceIds, id],
    });
  return (
    <div className="grid gap-4">
      <p className="text-muted">{t('profile.mergeRelationsHint', { name: target.person_name })}</p>
      {others.length > fewPeople && (
        <TextField
          type="search"
          aria-label={t('profilePeople.search')}
          placeholder={t('profilePeople.search')}
          value={query}
          onChange={(event) => onChange({ query: event.target.value })}
        />
      )}
      <ul className="-mx-2 max-h-[50vh] overflow-y-auto">
        {matches.map((other) => (
          <li key={other.relation_id}>
            <label className="vl-people__way cursor-pointer">
              <input
                type="checkbox"
                className="size-4 accent-accent"
                checked={sourceIds.includes(other.relation_id)}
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
      {matches.length === 0 && (
        <output className="text-muted">
          {t(isLoading ? 'common.loading' : 'profilePeople.noMatch')}
        </output>
      )}
      <SheetActions
        busy={saving}
        disabled={!others.some(({ relation_id }) => sourceIds.includes(relation_id))}
        onCancel={onClose}
        onConfirm={() => onChange({ step: 'editResult' })}
      >
        {t('profile.previewMerge')}
      </SheetActions>
    </div>
  );
}

/** Lets the user edit the merged person before the merge. */
function MergedPersonForm({ target, others, merge, onChange, saving, onClose }: StepProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const isSource = ({ relation_id }: ProfileRelation) => merge.sourceIds.includes(relation_id);
  const sources = others.filter(isSource);
  const merged = [target, ...sources];
  const chooseAgain = () => onChange({ step: 'choosePeople' });

  async function mergeInto(person: ProfileRelationInput): Promise<boolean> {
    // Some of the people may have been deleted elsewhere.
    const ids = merge.sourceIds.filter((id) => sources.some((each) => each.relation_id === id));
    const { mergeRelations } = useProfileStore.getState();
    const merging = mergeRelations(target.relation_id, ids, person);
    const isMerged = await withErrorToast(merging, t('common.saveFailed'));
    const remaining = useProfileStore.getState().profile?.relations ?? [];
    if (!isMerged && !remaining.some(isSource)) chooseAgain();
    return isMerged;
  }
  return (
    <PersonForm
      initial={mergeRelationDraft(target, sources)}
      // Take over a new choice of people only when the form is shown again.
      etag={isChoosing(merge) ? undefined : merged.map(({ etag }) => etag).join(' ')}
      evidence={merged.flatMap(({ evidence }) => evidence)}
      existingNames={others.filter((other) => !isSource(other)).map((other) => other.person_name)}
      saving={saving}
      submitLabel={t('profile.confirmMerge')}
      cancelLabel={t('onboard.previous')}
      onCancel={chooseAgain}
      onDone={onClose}
      onSubmit={mergeInto}
    />
  );
}

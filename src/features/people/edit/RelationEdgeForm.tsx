/*
 * Edits a connection that leads from a known person to a second end, which is either another known
 * person, held by id, or a typed name. The draft starts from the given edge or from `newDraft`,
 * lives in `useSharedForm`, and is checked on each render for gaps and repetition. Only a draft
 * that passes is converted by `readDraft` and handed to `onSubmit`. Names and options come from
 * `relations`, which may lack people who are still being loaded.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { randomUuid } from '#base/random.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelationEdgeInput } from '#models/people/calls.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import {
  draftOf,
  type EdgeDraft,
  emptyEnd,
  isComplete,
  newDraft,
  readDraft,
  repeatsEdge,
} from './edgeDraft.ts';
import { nameAmong } from './nameAmong.ts';
import { roleTypes } from './roles.ts';

interface RelationEdgeFormProps {
  /** Undefined for a new edge. Has no etag if the edge was deleted elsewhere. */
  edge?: ProfileRelationEdge;
  relations: readonly ProfileRelation[];
  /** All existing edges, to prevent duplicates. */
  edges: readonly ProfileRelationEdge[];
  /** Id of the person from whom a new edge starts. */
  fromId?: string;
  saving: boolean;
  onCancel: () => void;
  /** Resolves with whether the edge was saved. */
  onSubmit: (edge: ProfileRelationEdgeInput, formId: string) => Promise<boolean>;
}

/** Edits how two people know each other. */
export function RelationEdgeForm({
  edge,
  relations,
  edges,
  fromId,
  saving,
  onCancel,
  onSubmit,
}: RelationEdgeFormProps) {
  const { t } = useTranslation();
  // A known person at the second end needs somebody besides the start. With one relation or none,
  // that tab is disabled and a new edge begins with a typed name.
  const areTwo = relations.length >= 2;

  const nameOfRelation = nameAmong(t, relations);
  // The order of the keys is the order of `relations`, and the options below keep it.
  const names = new Map(relations.map((each) => [each.relation_id, nameOfRelation(each)]));
  // The name of a person who hasn't been loaded yet is unknown, so show a general text instead.
  const nameOf = (id: string) => names.get(id) ?? (id && t('profilePeople.unknownPerson'));
  // An end that hasn't been chosen gives an empty string, for which the role label shows `…`.
  const nameOfEnd = (end: EdgeDraft['to']) =>
    end.kind === 'relation' ? nameOf(end.relation_id) : normalizeName(end.person_name);

  // Created once per mount, so repeated submits of this form carry the same id.
  const [formId] = useState(randomUuid);
  // A new edge starts from the given person, else from the first one in the list, else from
  // nobody. This runs on each render, and the hook gets the result together with the etag. That is
  // undefined for a new edge and for one deleted elsewhere.
  const latest = edge
    ? draftOf(edge)
    : newDraft(fromId ?? relations[0]?.relation_id ?? '', areTwo ? 'relation' : 'person');
  const { form, change, submit } = useSharedForm(latest, edge?.etag, ['custom', 'description']);
  const { from, to, type, custom, description } = form;

  // `edge` is passed too, because `edges` can contain the very edge that is being edited.
  const isRepeated = repeatsEdge(form, edges, edge);
  // Governs both the button and `saveForm`, so the two can't disagree.
  const isValid = isComplete(form) && !isRepeated;
  // Offer the two people of this edge even if they haven't been loaded yet, so that the user can keep them.
  const ends = [from, to.kind === 'relation' ? to.relation_id : ''].filter(Boolean);
  // The set drops ends that are already loaded. With `a` and `b` loaded and an edge from `b` to
  // `c`, the options are `a`, `b` and `c`, where `c` gets the general text as its label.
  const people = [...new Set([...names.keys(), ...ends])].map((id) => ({
    value: id,
    label: nameOf(id),
  }));

  // Nobody can be connected to themselves. If the edge leads from `a` to `b` and the user picks
  // `b` as the start, the second end is emptied, since its options no longer include `b`. A typed
  // name is kept, as it has no id to compare.
  function changeFrom(id: string): void {
    const isItself = to.kind === 'relation' && to.relation_id === id;
    change({ from: id, ...(isItself && { to: emptyEnd('relation') }) });
  }

  // Resolves with false, without calling `onSubmit`, if the draft is invalid or a save is running.
  const saveForm = async () => isValid && !saving && onSubmit(readDraft(form, edge), formId);

  // Switching the kind of the second end discards what was entered there, because each kind holds
  // different data. The custom role is treated differently: its field shows only for the type
  // `other`, but the text stays in the draft and reappears when the user returns to that type.
  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <SelectField
        label={t('profile.edgeFrom')}
        options={people}
        value={from}
        onChange={changeFrom}
      />
      <div className="grid gap-2">
        <span className="vl-label">{t('profile.edgeTo')}</span>
        <SegmentedTabs
          label={t('profile.edgeTo')}
          value={to.kind}
          onChange={(kind) => change({ to: emptyEnd(kind) })}
          tabs={[
            { value: 'relation', label: t('profile.knownPerson'), disabled: !areTwo },
            { value: 'person', label: t('profile.otherPerson') },
          ]}
        />
        {to.kind === 'relation' ? (
          <SelectField
            aria-label={t('profile.knownPerson')}
            options={[
              { value: '', label: t('profile.edgeToChoose') },
              ...people.filter(({ value }) => value !== from),
            ]}
            value={to.relation_id}
            onChange={(relation_id) => change({ to: { kind: 'relation', relation_id } })}
          />
        ) : (
          <TextField
            aria-label={t('profile.relationNamePlaceholder')}
            placeholder={t('profile.relationNamePlaceholder')}
            value={to.person_name}
            onChange={({ target: { value } }) =>
              change({ to: { kind: 'person', person_name: value } })
            }
          />
        )}
      </div>
      <SelectField
        label={t('profile.edgeRole', { from: nameOf(from) || '…', to: nameOfEnd(to) || '…' })}
        options={roleTypes.map((value) => ({ value, label: t(`labels.relationType.${value}`) }))}
        error={isRepeated && t('profile.edgeKnown')}
        value={type}
        onChange={(chosen) => change({ type: chosen })}
      />
      {type === 'other' && (
        <TextField
          aria-label={t('profile.relationCustomPlaceholder')}
          placeholder={t('profile.relationCustomPlaceholder')}
          value={custom}
          onChange={(event) => change({ custom: event.target.value })}
        />
      )}
      <TextArea
        label={t('profile.personNote')}
        placeholder={t('profile.relationDescPlaceholder')}
        rows={3}
        value={description}
        onChange={(event) => change({ description: event.target.value })}
      />
      <SheetActions busy={saving} disabled={!isValid} onCancel={onCancel} />
    </Form>
  );
}

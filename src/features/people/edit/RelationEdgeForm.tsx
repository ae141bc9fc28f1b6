import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { normalizeName } from '#base/normalizeName.ts';
import type { ProfileRelationEdgeInput } from '#models/people/calls.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { nameAmong } from './nameAmong.ts';
import { type RoleType, roleTypes } from './roles.ts';

interface RelationEdgeFormProps {
  /** Undefined for a new edge. */
  edge?: ProfileRelationEdge;
  relations: readonly ProfileRelation[];
  /** All existing edges, to prevent duplicates. */
  edges: readonly ProfileRelationEdge[];
  /** Id of the person from whom a new edge starts. */
  fromId?: string;
  saving: boolean;
  onCancel: () => void;
  /** Resolves with whether the edge was saved. */
  onSubmit: (edge: ProfileRelationEdgeInput, form: string) => Promise<boolean>;
}

interface EdgeDraft extends Pick<ProfileRelationEdge, 'to'> {
  from: string;
  type: RoleType;
  custom: string;
  description: string;
}

function draftOf({
  from_relation_id,
  to,
  roles: [role],
  description,
}: ProfileRelationEdge): EdgeDraft {
  return {
    from: from_relation_id,
    to,
    type: role && role.type !== 'unspecified' ? role.type : 'colleague',
    custom: role?.custom_type ?? '',
    description: description ?? '',
  };
}

/** Whether a role always applies in both directions, as between colleagues. */
const isMutual = (type: RoleType): boolean => type !== 'mentor' && type !== 'other';

/** Whether an existing edge connects the same two people with the same role. */
function isSameLink(edge: ProfileRelationEdge, { from, to, type, custom }: EdgeDraft): boolean {
  if (to.kind !== 'relation' || edge.to.kind !== 'relation') return false;
  const ends = [edge.from_relation_id, edge.to.relation_id];
  const [first, last] = isMutual(type) && ends[0] !== from ? ends.toReversed() : ends;
  const hasRole = edge.roles.some(
    (role) => role.type === type && (type !== 'other' || role.custom_type === custom.trim()),
  );
  return first === from && last === to.relation_id && hasRole;
}

const emptyEnd = (isSomebodyHere: boolean): EdgeDraft['to'] =>
  isSomebodyHere ? { kind: 'relation', relation_id: '' } : { kind: 'person', person_name: '' };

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
  const areTwo = relations.length >= 2;

  const nameOfListed = nameAmong(t, relations);
  const listed = relations.map((relation) => ({
    value: relation.relation_id,
    label: nameOfListed(relation),
  }));
  // The name of a person who hasn't been loaded yet is unknown, so show a general text instead.
  const nameOf = (id: string) =>
    listed.find(({ value }) => value === id)?.label ?? (id && t('profilePeople.unknownPerson'));
  const nameOfEnd = (end: EdgeDraft['to']) =>
    end.kind === 'relation' ? nameOf(end.relation_id) : normalizeName(end.person_name);

  /** The edge may be deleted elsewhere while the user is editing it. Then keep using its last known version. */
  const [last, setLast] = useState(edge);
  if (edge && edge !== last) setLast(edge);
  const known = edge ?? last;
  const [formId] = useState(randomUuid);
  const latest: EdgeDraft = known
    ? draftOf(known)
    : {
        from: fromId ?? relations[0]?.relation_id ?? '',
        to: emptyEnd(areTwo),
        type: 'colleague',
        custom: '',
        description: '',
      };
  const { form, change, follow } = useSharedForm(latest, edge?.etag, {
    from: { describe: nameOf },
    to: { describe: nameOfEnd },
    type: { describe: (role) => t(`labels.relationType.${role}`) },
  });
  const { from, to, type, custom, description } = form;

  const target = to.kind === 'relation' ? to.relation_id : normalizeName(to.person_name);
  const isKept = known !== undefined && isSameLink(known, form);
  const isTaken = !isKept && edges.some((other) => other !== edge && isSameLink(other, form));
  const isValid =
    from && target && target !== from && !isTaken && !(type === 'other' && custom.trim() === '');
  // Offer the two people of this edge even if they haven't been loaded yet, so that the user can keep them.
  const unread = [from, to.kind === 'relation' ? to.relation_id : '']
    .filter((id) => id && !listed.some(({ value }) => value === id))
    .map((id) => ({ value: id, label: nameOf(id) }));
  const people = [...listed, ...unread];

  function leaveFrom(id: string): void {
    const isItself = to.kind === 'relation' && to.relation_id === id;
    change({ from: id, ...(isItself && { to: emptyEnd(true) }) });
  }

  async function submit(): Promise<boolean> {
    if (!isValid || saving) return false;
    const role = type === 'other' ? { type, custom_type: custom.trim() } : { type };
    const input = {
      from_relation_id: from,
      to: to.kind === 'person' ? { kind: to.kind, person_name: target } : to,
      roles: [role, ...(known?.roles.slice(1) ?? [])],
      reciprocal_roles: known?.reciprocal_roles ?? [],
      description: description.trim() || undefined,
    };
    return onSubmit(input, formId);
  }

  return (
    <Form className="grid gap-4" onSubmit={() => follow(submit())}>
      <SelectField
        label={t('profile.edgeFrom')}
        options={people}
        value={from}
        onChange={leaveFrom}
      />
      <div className="grid gap-2">
        <span className="vl-label">{t('profile.edgeTo')}</span>
        <SegmentedTabs
          label={t('profile.edgeTo')}
          value={to.kind}
          onChange={(kind) => change({ to: emptyEnd(kind === 'relation') })}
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
        error={isTaken && t('profile.edgeKnown')}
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

import { useState } from 'react';
import type { ProfileRelationEdgeInput } from '#records/people/calls.ts';
import type { ProfileRelation } from '#records/people/relation.ts';
import type { ProfileRelationEdge } from '#records/people/relationEdge.ts';
import { useTranslation } from '#texts/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useFormChanges } from '#ui/saving/formChanges.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { type RoleType, roleTypes } from './roles.ts';

interface RelationEdgeFormProps {
  /** Absent for a new one. */
  edge?: ProfileRelationEdge;
  relations: readonly ProfileRelation[];
  /** All links that there are. */
  edges: readonly ProfileRelationEdge[];
  /** Whom a new one starts from. */
  fromId?: string;
  saving: boolean;
  onCancel: () => void;
  /** Tells whether it is saved. */
  onSubmit: (edge: ProfileRelationEdgeInput) => Promise<boolean>;
}

/** Whether a link is between these two already, seen from either of them. */
function links(edge: ProfileRelationEdge, from: string, to: ProfileRelationEdge['to']): boolean {
  if (to.kind !== 'relation' || edge.to.kind !== 'relation') return false;
  const ends = [edge.from_relation_id, edge.to.relation_id];
  return ends.includes(from) && ends.includes(to.relation_id) && from !== to.relation_id;
}

/** How two people know each other. */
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

  const [from, setFrom] = useState(
    edge?.from_relation_id ?? fromId ?? relations[0]?.relation_id ?? '',
  );
  const [to, setTo] = useState<ProfileRelationEdge['to']>(
    edge?.to ??
      (areTwo ? { kind: 'relation', relation_id: '' } : { kind: 'person', person_name: '' }),
  );
  const [firstRole] = edge?.roles ?? [];
  const [type, setType] = useState<RoleType>(
    firstRole && firstRole.type !== 'unspecified' ? firstRole.type : 'colleague',
  );
  const [custom, setCustom] = useState(firstRole?.custom_type ?? '');
  const [description, setDescription] = useState(edge?.description ?? '');
  const [before] = useState({ from, to, type });
  useFormChanges({ from, to, type }, before);

  const target = to.kind === 'relation' ? to.relation_id : to.person_name.trim();
  const isKnown = edges.some((other) => other !== edge && links(other, from, to));
  const isValid =
    from && target && target !== from && !isKnown && !(type === 'other' && custom.trim() === '');
  const known = relations.map(({ relation_id, person_name }) => ({
    value: relation_id,
    label: person_name,
  }));
  // Whoever stands on a page that has not been read yet can be kept too.
  const unread = [from, to.kind === 'relation' ? to.relation_id : '']
    .filter((id) => id && !known.some(({ value }) => value === id))
    .map((id) => ({ value: id, label: t('profilePeople.unknownPerson') }));
  const people = [...known, ...unread];

  const nameOf = (end: string) => people.find(({ value }) => value === end)?.label ?? (end || '…');

  function leaveFrom(id: string): void {
    setFrom(id);
    if (to.kind === 'relation' && to.relation_id === id)
      setTo({ kind: 'relation', relation_id: '' });
  }

  async function submit(): Promise<boolean> {
    if (!isValid || saving) return false;
    const role = type === 'other' ? { type, custom_type: custom.trim() } : { type };
    return onSubmit({
      from_relation_id: from,
      to: to.kind === 'person' ? { kind: 'person', person_name: target } : to,
      roles: [role, ...(edge?.roles.slice(1) ?? [])],
      reciprocal_roles: edge?.reciprocal_roles ?? [],
      description: description.trim() || undefined,
    });
  }

  return (
    <Form className="grid gap-4" onSubmit={submit}>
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
          onChange={(kind) =>
            setTo(kind === 'relation' ? { kind, relation_id: '' } : { kind, person_name: '' })
          }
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
            error={isKnown && t('profile.edgeKnown')}
            value={to.relation_id}
            onChange={(relation_id) => setTo({ kind: 'relation', relation_id })}
          />
        ) : (
          <TextField
            aria-label={t('profile.relationNamePlaceholder')}
            placeholder={t('profile.relationNamePlaceholder')}
            value={to.person_name}
            onChange={(event) => setTo({ kind: 'person', person_name: event.target.value })}
          />
        )}
      </div>
      <SelectField
        label={t('profile.edgeRole', { from: nameOf(from), to: nameOf(target) })}
        options={roleTypes.map((value) => ({ value, label: t(`labels.relationType.${value}`) }))}
        value={type}
        onChange={setType}
      />
      {type === 'other' && (
        <TextField
          aria-label={t('profile.relationCustomPlaceholder')}
          placeholder={t('profile.relationCustomPlaceholder')}
          value={custom}
          onChange={(event) => setCustom(event.target.value)}
        />
      )}
      <TextArea
        label={t('profile.personNote')}
        placeholder={t('profile.relationDescPlaceholder')}
        rows={3}
        value={description}
        onChange={(event) => setDescription(event.target.value)}
      />
      <SheetActions busy={saving} disabled={!isValid} onCancel={onCancel} />
    </Form>
  );
}

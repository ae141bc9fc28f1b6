import type { ProfileRelation } from '#features/people/relation.ts';

interface RelationSelectProps {
  label: string;
  /** What "nobody of them" is called. */
  noneLabel: string;
  relations: readonly ProfileRelation[];
  /** Empty for nobody of them. */
  value: string;
  onChange: (relationId: string) => void;
}

/** Which of the people around the user a voice belongs to. */
export const RelationSelect = ({
  label,
  noneLabel,
  relations,
  value,
  onChange,
}: RelationSelectProps) => (
  <label className="grid gap-1.5">
    <span className="vl-label">{label}</span>
    <select
      className="vl-input"
      value={value}
      onChange={(event) => onChange(event.currentTarget.value)}
    >
      <option value="">{noneLabel}</option>
      {relations.map(({ relation_id, person_name }) => (
        <option key={relation_id} value={relation_id}>
          {person_name}
        </option>
      ))}
    </select>
  </label>
);

import type { ProfileRelation } from '#models/people/relation.ts';
import { SelectField } from '#ui/form/SelectField.tsx';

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
export const RelationSelect = ({ noneLabel, relations, ...field }: RelationSelectProps) => (
  <SelectField
    {...field}
    options={[
      { value: '', label: noneLabel },
      ...relations.map(({ relation_id, person_name }) => ({
        value: relation_id,
        label: person_name,
      })),
    ]}
  />
);

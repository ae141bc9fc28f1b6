import { nameAmong } from '#features/people/edit/nameAmong.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { SelectField } from '#ui/form/SelectField.tsx';

interface RelationSelectProps {
  label: string;
  /** Label of the option that chooses no person. */
  noneLabel: string;
  relations: readonly ProfileRelation[];
  /** Id of the chosen person. Empty if no person is chosen. */
  value: string;
  onChange: (relationId: string) => void;
}

/** Lets the user choose the person to whom a voice belongs. */
export function RelationSelect({ noneLabel, relations, ...field }: RelationSelectProps) {
  const { t } = useTranslation();
  const nameOf = nameAmong(t, relations);
  const people = relations.map((relation) => ({
    value: relation.relation_id,
    label: nameOf(relation),
  }));
  return <SelectField {...field} options={[{ value: '', label: noneLabel }, ...people]} />;
}

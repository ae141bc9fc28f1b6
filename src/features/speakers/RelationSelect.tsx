import { nameAmong } from '#features/people/edit/nameAmong.ts';
import { useTranslation } from '#i18n/texts.ts';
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
export function RelationSelect({ noneLabel, relations, ...field }: RelationSelectProps) {
  const { t } = useTranslation();
  const nameOf = nameAmong(t, relations);
  const people = relations.map((relation) => ({
    value: relation.relation_id,
    label: nameOf(relation),
  }));
  return <SelectField {...field} options={[{ value: '', label: noneLabel }, ...people]} />;
}

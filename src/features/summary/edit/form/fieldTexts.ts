/*
 * Puts form fields into words for the user: the label of a field, and its value in readable form
 * instead of the stored one.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { formatList } from '#i18n/formatList.ts';
import type { Translate } from '#i18n/texts.ts';
import { enumLabel } from './enumLabel.ts';
import type { TemplateFormField } from './formField.ts';

/**
 * The index counts from 0 and the label from 1, so the entry with index 2 ends in "3". A name
 * without a translation gets the general label for content.
 */
export function labelOf({ label, name, path }: TemplateFormField, t: Translate): string {
  const defaultValue = t('ui2.summaryTemplateEditing.fields.content');
  const words = label || t(`ui2.summaryTemplateEditing.fields.${name}`, { defaultValue });
  const index = path.at(-1)?.index;
  return typeof index === 'number' ? `${words} ${index + 1}` : words;
}

function valueText({ kind, value, options = [] }: TemplateFormField, t: Translate): string {
  if (kind === 'date') return formatDateTime(value);
  // The value must be among the options, because `enumLabel` reads the option that is found.
  if (kind === 'enum')
    return enumLabel(
      options.find((option) => option.value === value)!,
      t,
    );
  if (kind !== 'choices') return value;
  // The names follow the order of the options, not the order of choosing, and an id without an
  // option is dropped.
  const chosen = JSON.parse(value) as string[];
  return formatList(
    options.filter((option) => chosen.includes(option.value)).map(({ name }) => name),
  );
}

/** Returns the value of a field as the user reads it: a text as it is, and any other value after the field's label. */
export function fieldText(field: TemplateFormField, t: Translate): string {
  if (field.kind === 'text') return field.value;
  const value = valueText(field, t) || t('ui2.summaryTemplateEditing.unspecified');
  return t('common.labelled', { label: labelOf(field, t), value });
}

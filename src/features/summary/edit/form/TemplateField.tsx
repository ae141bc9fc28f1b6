import { type ChangeEvent, useId } from 'react';
import { type Translate, useTranslation } from '#texts/texts.ts';
import { Field } from '#ui/form/Field.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { enumLabel } from './enumLabel.ts';
import type { TemplateFormField } from './templateFields.ts';

export interface TemplateFieldProps {
  field: TemplateFormField;
  onChange: (field: TemplateFormField, value: string) => void;
}

function labelOf({ label, name, path }: TemplateFormField, t: Translate): string {
  const defaultValue = t('ui2.summaryTemplateEditing.fields.content');
  const words = label || t(`ui2.summaryTemplateEditing.fields.${name}`, { defaultValue });
  const index = path.at(-1)?.index;
  return typeof index === 'number' ? `${words} ${index + 1}` : words;
}

function Choices({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const chosen = JSON.parse(field.value) as string[];
  function choose({ target: { checked, value } }: ChangeEvent<HTMLInputElement>) {
    const others = field.multiple ? chosen.filter((id) => id !== value) : [];
    onChange(field, JSON.stringify(checked ? [...others, value] : others));
  }
  return (
    <fieldset className="vl-template-form__choices">
      <legend className="vl-label">{labelOf(field, t)}</legend>
      {field.options?.map(({ value, name }) => (
        <label key={value}>
          <input
            type={field.multiple ? 'checkbox' : 'radio'}
            name={field.key}
            value={value}
            checked={chosen.includes(value)}
            onChange={choose}
          />
          {name}
        </label>
      ))}
    </fieldset>
  );
}

function EnumField({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const id = useId();
  return (
    <Field id={id} errorId={`${id}-error`} label={labelOf(field, t)}>
      <select
        id={id}
        className="vl-input"
        value={field.value}
        onChange={({ target }) => onChange(field, target.value)}
      >
        {field.options?.map((option) => (
          <option key={option.value} value={option.value}>
            {enumLabel(option, t)}
          </option>
        ))}
      </select>
    </Field>
  );
}

function Group({ field, onChange }: TemplateFieldProps) {
  if (!field.children?.length) return null;
  const isElement = field.path.at(-1)?.index !== undefined;
  return (
    <div className="vl-template-form__group" data-element={isElement ? '' : undefined}>
      {field.children.map((child) => (
        <TemplateField key={child.key} field={child} onChange={onChange} />
      ))}
    </div>
  );
}

/** One field of a section, or a group of them. */
export function TemplateField(props: TemplateFieldProps) {
  const { t } = useTranslation();
  const { field, onChange } = props;
  const { kind, value } = field;
  if (kind === 'group') return <Group {...props} />;
  if (kind === 'choices') return <Choices {...props} />;
  if (kind === 'enum') return <EnumField {...props} />;
  const label = labelOf(field, t);
  const change = ({ target }: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
    onChange(field, target.value);
  if (kind === 'text')
    return (
      <TextArea
        label={label}
        rows={1}
        className="vl-template-form__text"
        ref={(area) => {
          if (!area) return;
          area.style.height = 'auto';
          area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
        }}
        value={value}
        onChange={change}
      />
    );
  return kind === 'date' ? (
    <TextField type="datetime-local" label={label} value={value} onChange={change} />
  ) : (
    <TextField type="number" min={0} label={label} value={value} onChange={change} />
  );
}

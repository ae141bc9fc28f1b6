import { type ChangeEvent, memo, useId, useLayoutEffect, useRef } from 'react';
import { type Translate, useTranslation } from '#i18n/texts.ts';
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

const isElement = ({ path }: TemplateFormField): boolean => path.at(-1)?.index !== undefined;

function Group({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const [first] = field.children ?? [];
  if (!first) return null;
  return (
    <div className="vl-template-form__group" data-element={isElement(field) ? '' : undefined}>
      {first.kind === 'group' && isElement(first) && <h3>{labelOf(field, t)}</h3>}
      {field.children?.map((child) => (
        <TemplateField key={child.key} field={child} onChange={onChange} />
      ))}
    </div>
  );
}

const growsByItself = CSS.supports('field-sizing', 'content');

/** As high as its text. */
function TextEntry({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const { value } = field;
  const area = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    if (growsByItself || !area.current) return;
    const { style, offsetHeight, clientHeight } = area.current;
    style.height = 'auto';
    style.height = `${area.current.scrollHeight + offsetHeight - clientHeight}px`;
  }, [value]);
  return (
    <TextArea
      ref={area}
      label={labelOf(field, t)}
      rows={1}
      value={value}
      onChange={({ target }) => onChange(field, target.value)}
    />
  );
}

function AnyField(props: TemplateFieldProps) {
  const { t } = useTranslation();
  const { field, onChange } = props;
  const { kind, value } = field;
  if (kind === 'group') return <Group {...props} />;
  if (kind === 'choices') return <Choices {...props} />;
  if (kind === 'enum') return <EnumField {...props} />;
  if (kind === 'text') return <TextEntry {...props} />;
  const label = labelOf(field, t);
  const change = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // A year of five digits cannot be stored.
    if (!target.validity.rangeOverflow) onChange(field, target.value);
  };
  return kind === 'date' ? (
    <TextField
      type="datetime-local"
      max="9999-12-31T23:59"
      label={label}
      value={value}
      onChange={change}
    />
  ) : (
    <TextField type="number" min={0} label={label} value={value} onChange={change} />
  );
}

/** One field of a section, or a group of them. Typing into one leaves the hundreds of others alone. */
export const TemplateField = memo(AnyField);

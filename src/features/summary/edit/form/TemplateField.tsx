/*
 * Renders the fields of a section form from their descriptions. The exported component picks a
 * control by the kind of the field, and a group renders its children through that same component,
 * so nested data becomes nested fields. The controls take their value from the field and hand each
 * change to `onChange` as a string, so a change shows only once the parent passes in a field with
 * the new value.
 */
import { type ChangeEvent, memo, type ReactNode, useId, useLayoutEffect, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { DeadlinePicker } from '#ui/calendar/DeadlinePicker.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { enumLabel } from './enumLabel.ts';
import { labelOf } from './fieldTexts.ts';
import type { TemplateFormField } from './formField.ts';

export interface TemplateFieldProps {
  field: TemplateFormField;
  /**
   * The value is a string for every kind of field. Choices send a JSON array with the chosen ids.
   */
  onChange: (field: TemplateFormField, value: string) => void;
  /** Text in the empty field. By default, an empty title shows its label. */
  placeholder?: string;
}

interface NamedValueProps {
  field: TemplateFormField;
  /**
   * A function, because the control inside needs the generated id to be tied to its label.
   */
  children: (id: string, name: string) => ReactNode;
}

function Choices({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const chosen = JSON.parse(field.value) as string[];
  function choose({ target: { checked, value } }: ChangeEvent<HTMLInputElement>) {
    // With "a" chosen, checking "b" gives ["a","b"] if several answers are allowed, and otherwise
    // ["b"]. Removing the id first keeps it from being listed twice.
    const others = field.multiple ? chosen.filter((id) => id !== value) : [];
    onChange(field, JSON.stringify(checked ? [...others, value] : others));
  }
  return (
    <fieldset className="vl-template-form__choices">
      <legend>{labelOf(field, t)}</legend>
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

/** Shows a field and its label. The label of a title is only for screen readers. */
function NamedValue({ field, children }: NamedValueProps) {
  const { t } = useTranslation();
  const id = useId();
  const name = labelOf(field, t);
  return (
    <div className="vl-template-form__value" data-title={field.name === 'title' ? '' : undefined}>
      <label htmlFor={id}>{name}</label>
      {children(id, name)}
    </div>
  );
}

/**
 * Compares with undefined, because the first entry of a list has the index 0.
 */
const isElement = ({ path }: TemplateFormField): boolean => path.at(-1)?.index !== undefined;

/**
 * A group takes one of three shapes: an entry of a list becomes a fieldset, a list of such groups
 * gets a heading, and the children of any other group appear without a frame.
 */
function Group({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  const [first] = field.children ?? [];
  // An empty group shows nothing, not even its heading.
  if (!first) return null;
  const children = field.children!.map((child) => (
    <TemplateField key={child.key} field={child} onChange={onChange} />
  ));
  if (isElement(field))
    return (
      <fieldset aria-label={labelOf(field, t)} className="vl-template-form__entry">
        {children}
      </fieldset>
    );
  // The first child stands for all of them. A list of plain values needs no heading, because each
  // value has its own numbered label.
  if (first.kind !== 'group' || !isElement(first)) return children;
  return (
    <div className="vl-template-form__list">
      <h3>{labelOf(field, t)}</h3>
      {children}
    </div>
  );
}

/**
 * Where the browser can size the field by its content, the measuring below is skipped.
 */
const growsByItself = CSS.supports('field-sizing', 'content');

/** Shows a text field that grows with its text. */
function TextEntry({ field, onChange, placeholder }: TemplateFieldProps) {
  const { value } = field;
  const area = useRef<HTMLTextAreaElement>(null);
  // A layout effect runs before the browser paints, so the field is not seen at its old height.
  useLayoutEffect(() => {
    if (growsByItself || !area.current) return;
    const { style, offsetHeight, clientHeight } = area.current;
    // Without this reset, `scrollHeight` would not fall below the current height, and the field
    // could not shrink when text is deleted.
    style.height = 'auto';
    // `scrollHeight` leaves out the border, so the difference of the other two adds it again: 60 +
    // 42 - 40 gives 62px.
    style.height = `${area.current.scrollHeight + offsetHeight - clientHeight}px`;
  }, [value]);
  return (
    <NamedValue field={field}>
      {(id, name) => (
        <TextArea
          ref={area}
          id={id}
          rows={1}
          placeholder={placeholder ?? (field.name === 'title' ? name : undefined)}
          value={value}
          onChange={({ target }) => onChange(field, target.value)}
        />
      )}
    </NamedValue>
  );
}

function EnumField({ field, onChange }: TemplateFieldProps) {
  const { t } = useTranslation();
  // Only the label is translated. The value stays the one from the option, so the stored data does
  // not depend on the language.
  const options = field.options!.map((option) => ({
    value: option.value,
    label: enumLabel(option, t),
  }));
  return (
    <NamedValue field={field}>
      {(id) => (
        <SelectField
          id={id}
          value={field.value}
          options={options}
          onChange={(value) => onChange(field, value)}
        />
      )}
    </NamedValue>
  );
}

/**
 * If the picker reports undefined, the default turns it into the empty string, as a form value
 * must be a string.
 */
function DueDate({ field, onChange }: TemplateFieldProps) {
  return (
    <NamedValue field={field}>
      {(_, name) => (
        <DeadlinePicker
          label={name}
          value={field.value}
          onChange={(value = '') => onChange(field, value)}
        />
      )}
    </NamedValue>
  );
}

/**
 * The order matters: the kind decides first, and the name `dueAt` counts only for a field that is
 * none of the four kinds above it. What is left after that is a date with time or a number.
 */
function AnyField(props: TemplateFieldProps) {
  const { field, onChange } = props;
  const { kind, value } = field;
  if (kind === 'group') return <Group {...props} />;
  if (kind === 'choices') return <Choices {...props} />;
  if (kind === 'enum') return <EnumField {...props} />;
  if (kind === 'text') return <TextEntry {...props} />;
  if (field.name === 'dueAt') return <DueDate {...props} />;
  const type =
    kind === 'date'
      ? { type: 'datetime-local', max: '9999-12-31T23:59' }
      : { type: 'number', min: 0 };
  return (
    <NamedValue field={field}>
      {(id) => (
        <TextField
          {...type}
          id={id}
          className={value ? undefined : 'not-focus:text-faint'}
          value={value}
          onChange={({ target }) => {
            // Ignore a year with five digits, because it can't be stored.
            if (!target.validity.rangeOverflow) onChange(field, target.value);
          }}
        />
      )}
    </NamedValue>
  );
}

/**
 * Shows a field of a section, or a group of fields. Memoized, because typing must not render hundreds of other fields.
 */
export const TemplateField = memo(AnyField);

import type { FieldInfo } from '#schema/runtime.ts';

/** A step in the path to a value: a member of a message, with an index or key if the member is a list or map. */
export interface FieldStep {
  field: FieldInfo;
  index?: number | string;
}

export interface FieldOption {
  value: string;
  name: string;
  /** Full name of the enum. Undefined for other options. */
  type?: string;
}

export interface TemplateFormField {
  name: string;
  key: string;
  path: FieldStep[];
  kind: 'group' | 'text' | 'number' | 'date' | 'enum' | 'choices';
  value: string;
  options?: FieldOption[];
  /** Whether the user can choose several options. */
  multiple?: boolean;
  children?: TemplateFormField[];
  /** Title of the column, for a table cell. */
  label?: string;
}

/** Returns all fields that have a value of their own, including those in groups. */
export const valuesIn = (fields: readonly TemplateFormField[]): TemplateFormField[] =>
  fields.flatMap((field) => (field.kind === 'group' ? valuesIn(field.children ?? []) : [field]));

/** Returns the key and value of all text fields, including those in groups. */
export const textsIn = (fields: readonly TemplateFormField[]): [key: string, text: string][] =>
  valuesIn(fields).flatMap(({ kind, key, value }) => (kind === 'text' ? [[key, value]] : []));
